/*
 * Common life of cursors on a target: begin checks the target and switches the object on,
 * updatePosition projects the target onto the canvas, and stop lets go of owner and target and
 * reports back through onDestroy_. A cursor that shouldn't be seen is moved far off the screen but
 * stays active, so its updates go on.
 */
#include "battle/hud/targets/UILockBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"

namespace BattleUI::Lock {

void UILockBase::setOwner(UnitBase* owner) { ownerUnit_ = owner; }
void UILockBase::setTarget(TargetBase* target) { targetBase_ = target; }

void UILockBase::play(UnitBase* owner, TargetBase* target) {
    // Owner first: UILock's setTarget refreshes at once and does nothing without an owner.
    setOwner(owner);
    setTarget(target);
}
void UILockBase::stop() {
    setTarget(nullptr);
    setOwner(nullptr);
    // Last, since the callback may put the cursor back in its pool for another play.
    if (onDestroy_) onDestroy_(this);
}

bool UILockBase::begin(UnitBase* owner, TargetBase* target) {
    if (!target || !target->getUnitBase()) {
        UILockBase::stop();
        return false;
    }
    object()->setActive(true);
    goOutScreen(); // or it would flash where it was last
    // Called by its qualified name, as an override of play is what calls begin and would recurse.
    UILockBase::play(owner, target);
    return true;
}

UnitBase* UILockBase::TargetUnit() const { return targetBase_ ? targetBase_->getUnitBase() : nullptr; }
bool UILockBase::IsOwnerAlive() const { return ownerUnit_ && ownerUnit_->isAlive; }
bool UILockBase::IsTargetAlive() const { return TargetUnit() && TargetUnit()->isAlive; }
bool UILockBase::IsInnerCamera() const { return targetBase_ && targetBase_->isInnerCamera; }

void UILockBase::goOutScreen() { transform()->setLocalPosition(invisiblePos_g); }

void UILockBase::updatePosition() {
    const auto* display = BattleUICtrl::Instance();
    if (!targetBase_ || !display) return;
    if (targetBase_->viewportPoint.z < 0 || !display->IsVisible()) return goOutScreen();
    const engine::Vector3 seen = BattleUICtrl::worldToCanvas(targetBase_->transform()->position());
    seen.z < 0 ? goOutScreen() : transform()->setLocalPosition(seen);
}

}
