/*
 * Puts the characters of a gacha on the stage one after another and lets the player draw. On each
 * update the shared part compares the manager's current gacha with the last one it showed, sets
 * the labels anew on a change and drives the footer, whose taps come back through onPlayTapped().
 * The idle state moves on to the next pickup by a timer, passing through WaitModel while the model
 * loads. Season puts checks of its own before a draw.
 */
#include "screens/gacha/view/Categories.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "screens/gacha/view/GachaFooter.h"
#include "screens/gacha/view/GachaView.h"
#include "screens/gacha/view/MonitorUI.h"
#include "screens/shop/GemShopWin.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

COMPONENT(Normal)
COMPONENT(Season)
COMPONENT(Acs)

using GachaInfo = GachaManager::GachaInfo;

// --- what they share

void Featuring::show(GachaView::Main* parent, TexManager* texMngr) {
    Base::show(parent, texMngr);
    footer_->setup(GachaMngr(), [this](CostType costType, bool isBulk) { onPlayTapped(costType, isBulk); });
}

void Featuring::update(float dt) {
    Base::update(dt);
    // Compared by pointer, so the labels are set once per gacha object. While CurGacha() is null,
    // the last gacha is kept.
    if (auto gacha = GachaMngr()->CurGacha(); gacha && gacha != lastGInfo_) {
        lastGInfo_ = gacha;
        refreshInfoView(*gacha);
    }
    footer_->update(dt);
}

std::shared_ptr<UserData::Chara> Featuring::FirstChara() {
    // For an entry that isn't a GachaInfo the cast gives null, and so no stage is built.
    const auto* gacha = dynamic_cast<const GachaInfo*>(entryInfo_.get());
    const GachaManager::Pickup* pickup = gacha ? gacha->getCurPickup() : nullptr;
    return pickup ? pickup->movieChara : nullptr;
}

void Featuring::onPlayTapped(CostType costType, bool isBulk) {
    Parent->onPlayNormal(costType, isBulk, getGachaPlayWarnMsg(costType));
}

void Featuring::SMStateIdle::tick() {
    if (timeCnt_ < switchTime_) return;
    // Reset before the checks below, so a gacha with fewer than two pickups is looked at again
    // after a full period and not on the next tick.
    timeCnt_ = 0;
    auto& target = static_cast<Featuring&>(Tgt());
    const auto gacha = target.GachaMngr()->CurGacha();
    if (!gacha || gacha->pickupList.size() < 2) return;
    gacha->pickupIdxMoveNext();
    // Comes before the request, so that the callback's move back to Idle is the last one. Outside
    // of Idle this tick can't advance the pickup again while the model loads.
    transition(Root().WaitModel());
    target.changeModel(gacha->getCurPickup()->movieChara, true, [&target] {
        target.refreshMonitor();
        target.stateMachine_->transition(target.stateMachine_->Idle());
    });
}

// --- characters

void Normal::fields(engine::Fields& f) {
    Base::fields(f);
    f("footer", footer_);
}

void Normal::SMStateIdle::tick() {
    constexpr float ShowParamTime = 9.5f;
    if (auto* monitor = dynamic_cast<MonitorUI::Normal::Root*>(Tgt().Monitor())) {
        // With the switch time of 11, the panel shows for the first 9.5 and is hidden for the last
        // 1.5.
        monitor->prmPanelVis = timeCnt_ < ShowParamTime;
        monitor->sklPanelVis = false;
    }
    Featuring::SMStateIdle::tick();
}

// --- accessories, and what belongs to a season

void Acs::fields(engine::Fields& f) {
    Base::fields(f);
    f("footer_", footer_);
    f("prizeCntLbl_", prizeCntLbl_);
    f("cnvTktNameLbl_", cnvTktNameLbl_);
    f("cnvTktDscLbl_", cnvTktDscLbl_);
}

std::string prizeCountOf(const GachaInfo& gacha, const char* format) {
    const Gacha3_PrizeTableAccessor prizes(Singleton<Gacha_GroupTableAccessor>::Instance()->getPrize(gacha.id));
    return base::format(Configs::getMessageStr(format), prizes.Count());
}

void Acs::refreshInfoView(const GachaInfo& gacha) {
    prizeCntLbl_->setText(prizeCountOf(gacha, "P_GCH_MSG_TOP_CR_ACS_TOTAL"));
}

void Season::refreshInfoView(const GachaInfo& gacha) {
    prizeCntLbl_->setText(prizeCountOf(gacha, "P_GCH_MSG_TOP_CR_SSN_TOTAL"));
    footer_->setIsIntaractable(!gacha.haveEverything);
}

bool Season::mayPlay(const GachaInfo& gacha, TexManager* texMngr) {
    const auto status = UserStatus::Instance();
    if (gacha.haveEverything) {
        Common::Toast::tell("P_GCH_MSG_TOP_CR_HAVE_EVERYTHING");
        return false;
    }
    if (gacha.snglLI && status->itemList.getAmount(gacha.snglLI->tktId) == 0 &&
        Singleton<Gacha_GroupTableAccessor>::Instance()->getShowGemBtn(gacha.id)) {
        Common::GemShopWin::Body::createForSeasonal(texMngr);
        return false;
    }
    // Reached when the draw may go ahead, so a refused tap leaves the lessons open.
    UserData::TutorialData& lessons = status->tutorialData;
    if (!lessons.isFinishedFlag("gacha_ssn_welcome2")) {
        lessons.finishFlag("gacha_ssn_welcome1");
        lessons.finishFlag("gacha_ssn_welcome2");
    }
    return true;
}

void Season::onPlayTapped(CostType costType, bool isBulk) {
    if (lastGInfo_ && mayPlay(*lastGInfo_, texMngr_)) Acs::onPlayTapped(costType, isBulk);
}

}
