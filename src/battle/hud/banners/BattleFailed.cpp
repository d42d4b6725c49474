#include "battle/hud/banners/BattleFailed.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/ProgressManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Routine.h"
#include "screens/shop/BattleContinueWindow.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/NumericText.h"

COMPONENT(BattleUI::Fx::BattleFailed)

namespace BattleUI::Fx {

using Common::AppTime;

static bool isOnline() { return Battle::Instance()->IsOnlineMode(); }
static bool isLeaving() {
    const Battle* battle = Battle::Instance();
    return !battle || battle->IsExit() || battle->IsExitRequest();
}

void BattleFailed::fields(engine::Fields& f) {
    BattleFxWindowBase::fields(f);
    f("continueButton_", continueButton_);
    f("limitTimeText_", limitTimeText_);
    f("retryPop_", retryPop_);
    f("limitTime_", limitTime_);
    f("onlySingleModeRoot_", onlySingleModeRoot_);
    f("onlyMultiModeRoot_", onlyMultiModeRoot_);
}

void BattleFailed::setup(BattleFxCtrl* ctrl) {
    BattleFxWindowBase::setup(ctrl);
    if (continueButton_) continueButton_->onClick.add([this] { toContinue(); });
}

// First a banner tells why.
bool BattleFailed::play(const FxParam* param) {
    if (IsActive() || isLeaving()) return false;
    if (auto* display = BattleUICtrl::Instance()) display->resetPauseFlag();
    BattleFxWindowBase::play(param);
    onContinueEnd_ = nullptr;
    FxType banner = FxType::AllDead;
    if (const auto* told = dynamic_cast<const Param*>(param)) {
        banner = told->type;
        onContinueEnd_ = told->onContinueWindowClose;
        if (continueButton_) continueButton_->setInteractable(told->isEnableContinue);
    }
    const auto open = engine::whileAlive(*this, [this] {
        if (!isLeaving()) ctrl_->start(waitForWarning());
    });
    if (ctrl_->getFxBase(banner))
        ctrl_->startFx(banner, {.callback = open});
    else
        engine::timer(0).bindTo(*ctrl_).subscribe([open](int64_t) { open(); }); // it is active by then
    return true;
}

engine::Routine BattleFailed::waitForWarning() {
    while (Battle::Instance()->CutMan() && Battle::Instance()->CutMan()->IsRunningBossWarning())
        co_await engine::nextFrame();
    if (IsActive() && !isLeaving()) open();
}

void BattleFailed::open() {
    object()->setActive(true);
    if (!isOnline()) {
        if (auto* fader = ctrl_->Fader()) fader->playBlur();
        AppTime::Instance()->pause();
    }
    if (retryPop_) retryPop_->setActive(IsEnableEasyMode());
    for (const auto& object : onlySingleModeRoot_)
        if (object) object->setActive(!isOnline());
    for (const auto& object : onlyMultiModeRoot_)
        if (object) object->setActive(isOnline());
    if (auto* display = BattleUICtrl::Instance()) display->resetPauseFlag();
    elapsedTime_ = limitTime_;
    if (limitTimeText_) limitTimeText_->object()->setActive(isOnline());
    if (!isOnline()) return;
    const UnitBase* unit = UnitManager::Instance()->getCurrentPlayer();
    if (unit && unit->MainCtrl()) elapsedTime_ = unit->MainCtrl()->ResurrectTime();
    setRetireButtonActive(true);
}

bool BattleFailed::IsEnableEasyMode() {
    const Battle& battle = *Battle::Instance();
    return !battle.Setting()->isCleared && battle.Setting()->IsStoryMode() && !battle.IsHighDifficultyMode();
}

// What happens meanwhile can end it.
void BattleFailed::eachUpdate() {
    if (!IsActive()) return;
    const Battle& battle = *Battle::Instance();
    const BattleFxBase* destruction = ctrl_->getFxBase(FxType::TargetDestruction);
    if (!battle.WaveMan() || battle.WaveMan()->IsClearedBattle() || (destruction && destruction->IsActive())) {
        if (!isOnline()) AppTime::Instance()->play();
        return forceEnd();
    }
    if (!isOnline()) return;
    if (!updateTimeText() || (battle.AreaMan() && battle.AreaMan()->FinishCondition().IsGameOver())) end();
}

// False: she is back, or her time is over.
bool BattleFailed::updateTimeText() {
    const UnitBase* unit = UnitManager::Instance()->getCurrentPlayer();
    if (!unit) return true;
    if (unit->isAlive || elapsedTime_ <= 0) return false;
    if (unit->MainCtrl()) elapsedTime_ = unit->MainCtrl()->ResurrectTime();
    if (limitTimeText_) limitTimeText_->setValue(elapsedTime_);
    return true;
}

void BattleFailed::toContinue() {
    const engine::Ref<BattleFailed> self(this);
    Common::BattleWindow::BattleContinueWindow::create(BattleUICtrl::Instance()->getImportantMessageRoot(),
                                                       [self](bool isContinue) {
                                                           if (self && self->IsActive() && isContinue) self->goOn();
                                                       });
}

void BattleFailed::goOn() {
    UnitManager::Instance()->resurrectPlayer(-1);
    AppTime::Instance()->play();
    const auto onEnd = std::exchange(onContinueEnd_, nullptr);
    end();
    if (onEnd) onEnd(true);
}

// In a room the host gives up for all, and a guest for herself: the others fight on.
void BattleFailed::innerRetire() {
    end();
    if (isOnline() && Battle::Instance()->IsHost()) return Battle::Instance()->ProgressMan()->giveUp();
    ctrl_->leaveWith(FxType::GameOver, [] {
        isOnline() ? Battle::Instance()->ProgressMan()->requestDisconnect()
                   : Battle::Instance()->end(BattleOutcome::Retired);
    });
}

void BattleFailed::innerRetry() {
    BattleFxWindowBase::innerRetry();
    const bool isEasier = IsEnableEasyMode();
    ctrl_->leaveWith(FxType::GameOver, [isEasier] {
        Battle::Instance()->end(BattleOutcome::Retried, 20);
        if (isEasier) Battle::Instance()->setEasyMode();
    });
}

}
