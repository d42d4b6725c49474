/*
 * Shows whether the current player's locked target is in short or middle range and handles the
 * button for the melee attack. UICombat polls the player on each update and touches the display
 * only on a change. UICombatButton passes a press to the callback from setOnClick(), or plays the
 * refusal sound while it is locked.
 */
#include "battle/hud/buttons/UICombat.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/targets/LockRangeMode.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"

COMPONENT(BattleUI::UICombat)
COMPONENT(BattleUI::UICombatButton)

namespace BattleUI {

void UICombat::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("atkImg_", atkImg_);
    f("outRangeImg_", outRangeImg_);
    f("disableAlpha_", disableAlpha_);
}

bool UICombat::enableCombat() {
    UnitBase* unit = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    if (!unit || !unit->LockCtrl() || !unit->LockCtrl()->getLockTarget() || !unit->ActionCtrl()) return false;
    const LockRangeMode range = unit->ActionCtrl()->getUIRangeMode();
    return range == LockRangeMode::Short || range == LockRangeMode::Middle;
}

void UICombat::eachUpdate() {
    const bool isIn = enableCombat();
    // preIn_ starts true, so a first update without a target in range already counts as a change
    // and dims the image.
    if (isIn == preIn_) return;
    preIn_ = isIn;
    if (anim_) anim_->setFlag("in", isIn);
    if (atkImg_) atkImg_->setAlpha(isIn ? 1 : disableAlpha_);
    if (outRangeImg_) outRangeImg_->setActive(!isIn);
}

void UICombatButton::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("img_", img_);
    f("lock_", lock_);
}

void UICombatButton::started() {
    BattleButtonSetupUtility::setupButton(btn_, [this] { onPressed(); }, BattleInput::ButtonType::Combat);
}

void UICombatButton::onPressed() {
    // The callback is copied before the call, so it may replace callback_ through setOnClick()
    // while it runs.
    if (isLocked_)
        Sound::Player::playSE("system_dialog_push_cancel");
    else if (const auto callback = callback_)
        callback();
}

void UICombatButton::setLock(bool isLock) {
    isLocked_ = isLock;
    if (lock_) lock_->setActive(isLock);
    if (img_) img_->setAlpha(isLock ? 0.5f : 1);
}

}
