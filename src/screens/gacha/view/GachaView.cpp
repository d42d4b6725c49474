/*
 * Runs the page of one gacha or exchange, from loading its data to leaving its stage. Before the
 * page is set up, preLoadingProcess stores the manager in static data and selects the entry; setup
 * then reads that entry, fills the bar and the category, and starts the steps that follow a draw.
 * These are chained streams: first the rank gauge, with a window if the rank has changed, then the
 * newcomer's guide. Afterwards update passes the frame time to the category.
 */
#include "screens/gacha/view/GachaView.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "screens/gacha/RankGauge.h"
#include "screens/gacha/SubPageRoot.h"
#include "screens/gacha/view/CategoryRoot.h"
#include "screens/gacha/view/ResBarRoot.h"
#include "screens/tutorial/TutorialMask.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

COMPONENT(Main)

Main::BackableData Main::backableData_g;

using engine::Stream;
using engine::Unit;

constexpr float BlockTime = 0.85f;

void Main::fields(engine::Fields& f) {
    f("resBar_", resBar_);
    f("catRtHdl_", catRtHdl_);
}

// A gacha asked for by id wins; id 0 falls back to the entry that is current now. That id is read
// before any reload, because setup may replace the entries and only the id can find the same one
// again. Without a forced reload the parameters are returned at once.
Stream<LoadParam> Main::StaticParameters::preLoadingProcess(const LoadParam& prm) {
    backableData_g.gachaMngr = prm.gachaMngr;
    const base::Hash last = prm.gachaMngr->Current ? prm.gachaMngr->Current->id : base::Hash();
    const base::Hash wanted = prm.gachaId != base::Hash() ? prm.gachaId : last;
    if (!forceReload_) {
        prm.gachaMngr->setCurrent(wanted);
        return Stream<LoadParam>::value(prm);
    }
    // Cleared before the request starts, so the next showing takes the short way above.
    forceReload_ = false;
    engine::OneShotSubject<LoadParam> loaded;
    prm.gachaMngr->setup([loaded, prm, wanted] {
        prm.gachaMngr->setCurrent(wanted);
        loaded.next(prm);
        loaded.complete();
    });
    return loaded.stream();
}

void Main::setup(OnPlay onPlayBtn, std::function<void()> backOnePage) {
    onPlayBtn_ = std::move(onPlayBtn);
    const GachaManager::EntryPtr entry = GachaMngr()->Current;
    if (!entry) {
        // With a rank-up still reserved the player has just drawn, so the page goes back without a
        // message. Otherwise the dialog takes over backOnePage, and setup ends here with neither
        // the bar nor the category set up.
        if (backableData_g.showRankup) return backOnePage();
        Sub::UI::SimpleWindow::SimpleDialog::tell(
            {.text = Configs::getMessageStr("P_GCH_MSG_TOP_TGT_GACHA_NO_EXIST"), .mayGoBack = false},
            std::move(backOnePage));
        return;
    }
    playBgmWithFade(entry->bgmName);
    checkAndSetGachaOlder();
    resBar_->setup(*GachaMngr(), texManager_);
    IsNeed2ShowLawBtn = resBar_->IsNeed2ShowLawBtn;
    catRtHdl_->setup(this, texManager_);
    // CurGacha() is null when the current entry is an exchange, and then the prefab is looked up
    // in the other table.
    catRtHdl_->load(GachaMngr()->CurGacha()
                        ? Singleton<Gacha_GroupTableAccessor>::Instance()->getVcrPrefab(entry->id)
                        : Singleton<Gacha_ExchangeTableAccessor>::Instance()->getVcrPrefab(entry->id));
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = false;
    // The guide starts after the rank steps are over, so its arrows don't meet the rank window.
    // The lambda uses this, hence the binding of the subscription to the page.
    showRankUp().flatMap([this](Unit) { return guide(); }).bindTo(*this).subscribe();
}

// --- after a draw

static Stream<Unit> blockFor(float seconds) {
    // Deferred, so that the mark appears when this step is reached and not while the chain is
    // being built. The mark is clear: it holds off input without covering the picture.
    return Stream<Unit>::defer([seconds] {
        auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
        return engine::timer(seconds).asUnit().finally([mark] { mark->end(); });
    });
}

Stream<Unit> Main::showRankUp() {
    const auto result = GachaMngr()->GachaResult;
    // The exchange clears the reservation even if there is no result, so one draw is shown at most
    // once.
    if (!std::exchange(backableData_g.showRankup, false) || !result) return engine::unit();
    Stream<Unit> steps = engine::unit();
    const int rank = GachaMngr()->GachaRank->lv; // draws that could be repeated don't know it
    // From rank 3 to 4, for example, the player waits 0.85 s, sees the window, and after closing
    // it waits another 0.85 s before the gauge is switched. With the rank unchanged only the last
    // wait remains.
    if (rank != result->srcRank->lv) {
        auto open = [this, result, rank] {
            engine::OneShotSubject<Unit> closed;
            RankUpWin::Body::create(texManager_, {result->srcEntry, GachaMngr()->CurGacha(), result->srcRank->lv, rank},
                                    [closed] {
                                        closed.next({});
                                        closed.complete();
                                    });
            return closed.stream();
        };
        steps = blockFor(BlockTime).then(open);
    }
    // Done while the chain is being built, before its first wait. The parent is asked for again at
    // the end, since it may be null by then.
    if (SubPageRoot* root = Parent()) root->setHeaderRankGaugeShowTarget(false);
    return steps.then([] { return blockFor(BlockTime); }).map([this](Unit) {
        if (SubPageRoot* root = Parent()) root->setHeaderRankGaugeShowTarget(true);
    });
}

// A newcomer's first gacha: who is in it, and how to draw. The list of its prizes is a page for the browser: nobody is
// led out of the game just before she draws.
Stream<Unit> Main::guide() {
    using Guide = Common::TutorialMask::Root;
    Guide* guide = Guide::Instance();
    const bool isFirst =
        GachaMngr()->CurGacha() && GachaMngr()->CurGacha()->mode == GachaManager::GachaInfo::Mode::Tutorial;
    // Three conditions must hold: the mask exists, the current gacha is the tutorial's, and the
    // lesson has reached this page. Otherwise an already finished stream lets the chain in setup
    // end quietly.
    if (!guide || !isFirst || !Lessons::isAt("main_viewGacha")) return engine::unit();
    auto point = [guide](const char* button, const Guide::Desc& text) {
        // The button is looked up when the returned function runs, not when point is called, so
        // the one named for the last step needn't exist yet while the steps are listed.
        return [=] {
            return guide->showArrow(Guide::Target::find<::UI::UIFlipButton>(button).Comp(), text, true,
                                    Guide::Mode::Block);
        };
    };
    return engine::unit()
        .flatMap(guide->blockWaitSt(2, [=] { return guide->showHitokoe_OLD("cbase_006_04", "MAIN_KOE_600_20_1"); }))
        .flatMap(guide->blockWaitSt(1, point("tktPlayBtnBulk", "MAIN_ARW_600_30_1")))
        .flatMap(guide->blockWaitSt(1, point("button_Yes", "MAIN_ARW_600_30_2")));
}

void Main::checkAndSetGachaOlder() {
    const GachaManager::EntryPtr entry = GachaMngr()->Current;
    if (!entry || !entry->IsNew) return;
    // Marked locally first, without waiting for the server. The request isn't bound to the page,
    // so leaving it doesn't call the request off.
    entry->setOlder();
    WebApi::Caller::api_user_set_any_older({{"any_ids", base::Value::list({gachaKeyOf(*entry)})}}).subscribe();
}

// --- each frame

GachaManager::EntryPtr Main::HeaderElemInfo() const {
    // A page that is fading out gives the header no entry.
    return CurrentFadingState() == FadingState::FadeOut ? nullptr : GachaMngr()->Current;
}

bool Main::update(float dt) {
    // When the base reports false, the category gets no time in this frame.
    if (!SubPageCore::update(dt)) return false;
    catRtHdl_->update(dt);
    return true;
}

void Main::hide(bool isImmediate, bool fadeDirSign) {
    if (catRtHdl_->Body()) catRtHdl_->Body()->releaseStage();
    SubPageCore::hide(isImmediate, fadeDirSign); // at once, this page is gone then
}

}
