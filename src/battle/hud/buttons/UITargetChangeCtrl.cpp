/*
 * Shows a button that steps the player's lock from target to target by nearness. update() decides
 * whether the button is shown; a press runs findNear(), which leaves out the targets in histList_
 * and starts a new round once none is left. findNear() relies on its caller having checked the
 * player and the lock control, as onClickL() does.
 */
#include "battle/hud/buttons/UITargetChangeCtrl.h"
#include "app/OptionParameters.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "ui/controls/UIButtonEx.h"

namespace BattleUI {

static UnitBase* current() { return UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr; }

void UITargetChangeCtrl::fields(engine::Fields& f) {
    f("changeL_", changeL_);
    f("btnL_", btnL_);
    f("rt_", rt_);
    f("topPos_", topPos_);
    f("btmPos_", btmPos_);
}

void UITargetChangeCtrl::setup() {
    BattleButtonSetupUtility::setupButton(btnL_, [this] { onClickL(); }, BattleInput::ButtonType::Change);
    if (auto* display = BattleUICtrl::Instance()) display->ButtonCtrl()->addActionButton(btnL_);
    setActive(false);
}

void UITargetChangeCtrl::setActive(bool isActive) {
    isActive_ = isActive;
    if (changeL_) changeL_->setActive(isActive);
}

void UITargetChangeCtrl::update() {
    const auto* units = UnitManager::Instance();
    if (!units) return;
    const int count = units->getAboutEnableLockTarget(UnitType::Player, true);
    const UnitLockCtrl* lock = current() ? current()->LockCtrl() : nullptr;
    const bool isLocked = lock && lock->getLockTarget();
    // One target is enough for a button only while nothing is locked; with two there is something
    // to change to.
    const bool isShown = count >= 2 || (count == 1 && !isLocked);
    if (isShown != isActive_) setActive(isShown);
}

void UITargetChangeCtrl::onClickL() {
    if (current() && current()->LockCtrl() && current()->LockCtrl()->EnableLock()) findNear();
}

void UITargetChangeCtrl::findNear() {
    UnitLockCtrl* lock = current()->LockCtrl();
    const engine::Vector3 position = current()->transform()->position();
    const engine::Ref<TargetBase> present = lock->getLockTarget();
    addHist(present);
    TargetBase* next = findTargetNear(position);
    // With A, B and C in order of distance, presses go from A to B to C; then the history holds
    // all three, is cleared down to C, and the search finds A. For a lone locked target nothing is
    // found and the lock stays.
    if (!next) { // all have been visited
        reset();
        addHist(present);
        next = findTargetNear(position);
    }
    if (next) lock->setLockTarget(next, true);
}

TargetBase* UITargetChangeCtrl::findTargetNear(engine::Vector3 position) const {
    float distance = 0;
    return UnitManager::Instance()->findTargetNear(
        UnitType::Player, position, 500, distance,
        {.ignoreList = &histList_, .checkPrimary = true, .checkLockable = true, .checkInnerCamera = true});
}

void UITargetChangeCtrl::addHist(TargetBase* target) {
    if (!target) return;
    // A target seen again moves to the end, so the list holds it once.
    std::erase(histList_, target);
    histList_.push_back(target);
}

void UITargetChangeCtrl::refleshOption() {
    reflesh(Singleton<Config::OptionParameters>::Instance()->IsTapTargetBtnPos);
}
void UITargetChangeCtrl::reflesh(bool top) {
    if (rt_) rt_->setAnchoredPosition(top ? topPos_ : btmPos_);
}

}
