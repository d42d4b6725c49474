/*
 * Shows a hint in assist mode once the player has had no lock target for a while although enemies
 * could be locked. Each update runs through the reasons to hide it first, and what remains
 * advances a timer until activeTime_ is reached. setActive remembers the last state, so root_ is
 * touched only on a change.
 */
#include "battle/hud/targets/UITapPrompt.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"

COMPONENT(BattleUI::UITapPrompt)

namespace BattleUI {

static bool isManualMode() { return !BattleUICtrl::Instance()->OptionParam().IsAssistMode(); }

void UITapPrompt::fields(engine::Fields& f) { f("root_", root_); }

void UITapPrompt::started() {
    if (BattleUICtrl::Instance()) isManual_ = isManualMode();
    // preActive_ starts as true, so this first call gets past the comparison and really hides
    // root_.
    setActive(false);
    if (const Battle* battle = Battle::Instance()) activeTime_ = battle->Defines()->getValue("tapToSearchActiveTime");
}

void UITapPrompt::setActive(bool isActive) {
    if (isActive == preActive_) return;
    preActive_ = isActive;
    if (root_) root_->setActive(isActive);
}

void UITapPrompt::eachUpdate() {
    const auto* display = BattleUICtrl::Instance();
    const auto* units = UnitManager::Instance();
    if (!display || !units) return;
    if (!display->enableTapToSearch) return setActive(false);
    if (isManual_ != isManualMode()) {
        isManual_ = !isManual_;
        if (isManual_) setActive(false);
    }
    if (isManual_) return;
    const UnitBase* unit = units->getCurrentPlayer();
    if (!unit || !unit->isAlive) return setActive(false);
    if (!unit->LockCtrl()) return;
    if (unit->LockCtrl()->getLockTarget()) {
        time_ = 0;
        return setActive(false);
    }
    const bool hasEnemy = units->hasEnableLockEnemy();
    // The wait applies only while the hint is hidden; once shown, it stays as long as there is an
    // enemy to lock.
    if (hasEnemy && !preActive_) {
        time_ += Common::AppTime::DeltaTime();
        if (time_ < activeTime_) return;
    }
    time_ = 0;
    setActive(hasEnemy);
}

}
