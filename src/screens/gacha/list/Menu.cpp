/*
 * Shows the list of gachas, reports the chosen one and guides newcomers. Preloading stores the
 * manager in gachaMngr_g and loads it if need be; setup() then builds the rows from it, restores
 * the scroll position and calls guide(). That points at the tutorial gacha or gives one hint that
 * is due, and its selection goes through the same callback as a tap on a banner.
 */
#include "screens/gacha/list/Menu.h"
#include "core/time/ServerClock.h"
#include "screens/gacha/list/MenuHolder.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "ui/pages/VexilHeader.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::Menu {

COMPONENT(Main)

void Main::fields(engine::Fields& f) { f("holder_", holder_); }

engine::Stream<LoadParam> Main::StaticParameters::preLoadingProcess(const LoadParam& prm) {
    gachaMngr_g = prm.gachaMngr;
    // A manager with a current entry is used as it is, and the stream has its value at once.
    if (prm.gachaMngr->Current && !forceReload_) return engine::Stream<LoadParam>::value(prm);
    // Cleared before loading, so one mark forces one reload.
    forceReload_ = false;
    engine::OneShotSubject<LoadParam> loaded;
    prm.gachaMngr->setup([loaded, prm] {
        loaded.next(prm);
        loaded.complete();
    });
    return loaded.stream();
}

void Main::setup(std::function<void(const GachaManager::EntryInfo& entry)> onSelected) {
    holder_->setup(
        texManager_,
        [onSelected](const Holder::ScrollHolder::Banner& banner, bool) {
            Sound::Player::playSE("button_positive");
            onSelected(*banner->RepInfo());
        },
        gachaMngr_g);
    // The rows must be built before the position is set, and guide() comes last because it walks
    // them and may scroll elsewhere. The cached position is what the last menu left when it was
    // destroyed, or 0 during the lessons.
    holder_->autoBuild();
    holder_->resetViewPos(viewPosCache_g);
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;
    guide(onSelected);
}

// --- what a newcomer is told

using Guide = Common::TutorialMask::Root;
constexpr double BeforeHint = 2; // seconds

static bool hasSeason(const GachaManager& gachaMngr) {
    return std::ranges::any_of(gachaMngr.GachaList, [](const auto& gacha) {
        // Stricter than the test before a draw: at the second of expireAt the season already
        // counts as over.
        return gacha->mode == GachaManager::GachaInfo::Mode::Season &&
               gacha->expireAt > Timer::ServerClock::CurrentUTS();
    });
}

void Main::guide(const OnSelected& onSelected) {
    Guide* guide = Guide::Instance();
    if (!guide) return;
    const UserData::TutorialData& lessons = UserStatus::Instance()->tutorialData;
    if (Lessons::isAt("main_viewGacha")) return pointAtFirstGacha(onSelected);

    struct Hint {
        const char *after, *flag, *chara;
        Guide::Texts texts;
    };
    // Static, because the callback below keeps a reference to its hint after guide() has returned.
    // The season hint must stay last: the loop knows it by its place.
    static const Hint hints[] = {
        {"gacha_acs_unlock",
         "gacha_acs_welcome",
         "cbase_006_04",
         {"GACHA_ACS_UNLOCK_KOE_10_1", "GACHA_ACS_UNLOCK_KOE_10_2"}},
        {"gacha_cos_unlock",
         "gacha_cos_welcome",
         "cbase_006_04",
         {"GACHA_COS_UNLOCK_KOE_10_1", "GACHA_COS_UNLOCK_KOE_10_2"}},
        {"gacha_ssn_welcome1", "gacha_ssn_welcome2", "cbase_004_01", {"GACHA_SSN_UNLOCK_KOE_20_1"}}};
    for (const Hint& hint : hints) {
        // Due once `after` is finished and `flag` is not. The first such hint ends the loop, so if
        // two are due, the second waits for another opening of the menu.
        if (!lessons.isFinishedFlag(hint.after) || lessons.isFinishedFlag(hint.flag)) continue;
        if (&hint == std::end(hints) - 1) {
            if (!hasSeason(*gachaMngr_g)) continue;
            showSeason();
        }
        guide->blockWaitSt(BeforeHint, [=] { return guide->showHitokoe_OLD(hint.chara, hint.texts); })({})
            .bindTo(*this)
            .subscribe([&hint](engine::Unit) { UserStatus::Instance()->tutorialData.finishFlag(hint.flag); });
        return;
    }
}

// Its heading comes to the top: Lila's words lie over the lower half.
void Main::showSeason() {
    const auto* row = holder_->firstElemData();
    while (row && !(holder_->infoOf(row)->IsGacha() && holder_->infoOf(row)->GachaMode() == Holder::Mode::Season))
        row = row->NextElem();
    const auto* last = holder_->lastElemData();
    if (!row) return;
    // What can be scrolled: the end of the last row less the visible height. If that end is at
    // 2000 and 800 are visible, it is 1200: a row at 600 gives 0.5, and one at 1500 is held at 1.
    // A list that fits gives 1 without dividing.
    const float range = last->DefPos() + last->Width() - holder_->rectTransform()->size().y;
    holder_->resetViewPos(range > 0 ? std::min(row->DefPos() / range, 1.f) : 1);
}

void Main::pointAtFirstGacha(const OnSelected& onSelected) {
    auto bannerOf = [this](const Sub::UI::FastScrollHolder::InnerElemData* row) {
        const auto banner = std::dynamic_pointer_cast<Holder::ElemInfoBannerOne>(holder_->infoOf(row));
        const bool isFirst = banner && banner->IsGacha() && banner->GachaMode() == Holder::Mode::Tutorial;
        return isFirst ? banner : nullptr;
    };
    const auto* row = holder_->firstElemData();
    while (row && !bannerOf(row)) row = row->NextElem();
    if (!row) return; // any draw will do then
    Guide* guide = Guide::Instance();
    // The target is taken now but used after the wait, so it is held as a Ref.
    auto point = [=, target = engine::Ref<Sub::UI::FastScrollHolder::ElemBaseInnerTrick>(row->ElemObj())] {
        return guide->showArrow(target.get(), "MAIN_ARW_600_30_1", false, Guide::Mode::BlockAndNotTellTgt);
    };
    // The choice is made here and not by the banner's own handler, hence the same sound and call
    // as in setup().
    guide->blockWaitSt(BeforeHint, point)({}).bindTo(*this).subscribe(
        [onSelected, entry = bannerOf(row)->info](engine::Unit) {
            ::Sound::Player::playSE("button_positive");
            onSelected(*entry);
        });
}

// --- the next time

void Main::destroyed() { viewPosCache_g = Lessons::isLearning() ? 0 : holder_->ViewPos(); }

}
