/*
 * Keeps markers on their targets frame by frame, as cursor, edge arrow or short-lived sign. The
 * kinds built on UILockBase are bound to a target by begin in play; from then on eachUpdate moves
 * them with updatePosition, parks them with goOutScreen or ends them with stop. UIEnableLock adds
 * a small state machine that decides between hidden, cursor and arrow. UILockVColony stands apart:
 * it places itself by anchors and destroys its object when stopped.
 */
#include "battle/hud/targets/UILockCursors.h"
#include "app/OptionParameters.h"
#include "battle/Util.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/NumericText.h"

COMPONENT(BattleUI::Lock::UISubLock)
COMPONENT(BattleUI::Lock::UIWeakLock)
COMPONENT(BattleUI::Lock::UIEnableLock)
COMPONENT(BattleUI::Lock::UIJamming)
COMPONENT(BattleUI::Lock::UILockVColony)

namespace BattleUI::Lock {

using engine::Quaternion, engine::Vector2, engine::Vector3;

// --- further targets

void UISubLock::fields(engine::Fields& f) {
    f("hpBar", hpBar);
    f("distText_", distText_);
}
void UISubLock::play(UnitBase* player, TargetBase* target) {
    // If begin refuses the target, isActive_ stays false and eachUpdate does nothing.
    isActive_ = begin(player, target);
    removeRequest = false;
}
void UISubLock::stop() {
    // A second stop finds isActive_ already false and returns, so UILockBase::stop runs once for
    // each successful play.
    if (!std::exchange(isActive_, false)) return;
    removeRequest = false;
    UILockBase::stop();
}
void UISubLock::eachUpdate() {
    if (!isActive_) return;
    // Removal takes two updates: the first moves the marker out of the screen, the next one stops
    // it, even if the target has been locked again in between.
    if (removeRequest) return stop();
    const UnitLockCtrl* lock = ownerUnit_ ? ownerUnit_->LockCtrl() : nullptr;
    // This test also guards the lines below: a null owner gives a null lock, and a dead target
    // leaves here before TargetUnit() is used.
    if (!lock || !IsTargetAlive() || !lock->containsMultiLockTarget(targetBase_)) {
        goOutScreen();
        removeRequest = true;
        return;
    }
    updatePosition();
    if (distText_)
        distText_->setValue(distance(ownerUnit_->transform()->position(), TargetUnit()->transform()->position()), true);
    if (hpBar) hpBar->setFillAmount(TargetUnit()->getHitPointRatio());
}

void UIWeakLock::eachUpdate() { IsTargetAlive() ? updatePosition() : stop(); }

// --- what can be aimed at

void UIEnableLock::fields(engine::Fields& f) {
    f("inImg_", inImg_);
    f("imgRect_", imgRect_);
    f("btn_", btn_);
}

void UIEnableLock::created() {
    enter(State::Invisible);
    BattleButtonSetupUtility::setupButton(btn_, [this] { onPressed(); }, BattleInput::ButtonType::Lock);
}

void UIEnableLock::play(UnitBase*, TargetBase* target) {
    if (!begin(nullptr, target)) return;
    enter(State::Invisible);
    // The forced refresh is needed because tapEnabled_ may already equal the option while the
    // button still shows the state of an earlier use.
    refreshOption(true);
}

void UIEnableLock::refreshOption(bool force) {
    const bool isOn = Singleton<Config::OptionParameters>::Instance()->IsTapTargetChange;
    // Called from eachUpdate, so a change of the option takes effect during battle, but the button
    // is touched only when the value differs.
    if (!force && isOn == tapEnabled_) return;
    tapEnabled_ = isOn;
    refreshButton();
}

// Only while it can be pressed: beside the picture it would catch taps that are shots.
void UIEnableLock::refreshButton() {
    if (btn_) btn_->object()->setActive(tapEnabled_ && state_ == State::In);
}

void UIEnableLock::onPressed() {
    const UnitBase* current = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    // The state is checked again at the press: nothing happens while the marker is hidden or an
    // arrow, or when there is no current player with a MainCtrl.
    if (state_ == State::In && current && current->MainCtrl()) current->MainCtrl()->changeTarget(targetBase_, true);
}

void UIEnableLock::enter(State state) {
    state_ = state;
    // Hiding just moves the marker away. The two pictures keep their setting until the next In or
    // Out chooses between them.
    if (state == State::Invisible) return goOutScreen();
    const bool isIn = state == State::In;
    refreshButton();
    if (inImg_) inImg_->setActive(isIn);
    if (imgRect_) imgRect_->object()->setActive(!isIn);
    if (isIn) place();
}

void UIEnableLock::place() { targetBase_->isHide ? goOutScreen() : updatePosition(); }

void UIEnableLock::eachUpdate() {
    const UnitBase* unit = TargetUnit();
    // A funnel can be switched off while it still counts as alive, so for funnels the object
    // itself must be active too.
    if (!unit || !unit->isAlive || (unit->isFunnel() && !unit->object()->isActive())) return stop();
    const auto* display = BattleUICtrl::Instance();
    bool isShown = display && display->IsVisible();
    if (isShown) {
        refreshOption(false);
        const UnitBase* current = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
        const UnitLockCtrl* lock = current ? current->LockCtrl() : nullptr;
        // The target that the player has locked gets no marker from here. It goes to Invisible and
        // doesn't stop, so the marker returns when the lock moves elsewhere.
        isShown = unit->EnableLock() && !(lock && lock->getLockTarget() == targetBase_);
    }
    const State next = !isShown ? State::Invisible : IsInnerCamera() ? State::In : State::Out;
    if (next != state_) return enter(next);
    if (state_ == State::In) place();
    if (state_ == State::Out) placeArrow();
}

void UIEnableLock::placeArrow() {
    const auto* ctrl = BattleCameraCtrl::Instance();
    const engine::Camera* camera = ctrl ? ctrl->getCameraComponent() : nullptr;
    if (!camera || !imgRect_) return;
    const auto turn = [&](float angle) { imgRect_->setLocalRotation(Quaternion::about({0, 0, 1}, angle)); };
    const Vector2 size = BattleUICtrl::RootSize();
    // On a 1920 x 1080 root, side is 925 and upDown is 275.
    const float side = size.x / 2 - 35, upDown = size.y / 2 - 265; // how far arrows go from the middle
    const Vector3 seen = targetBase_->viewportPoint;
    // Above the upper edge the arrow follows the target sideways: seen.x = 0.75 on a width of 1920
    // gives x = 480, and a height of 1080 gives y = 390.
    if (seen.y > 1) {
        turn(180);
        constexpr float header = 150; // it stays below clock and score
        const float x = std::clamp((seen.x - 0.5f) * size.x, -side, side);
        transform()->setLocalPosition({x, 0.5f * size.y - header, 0});
        return;
    }
    float sin = 0, cos = 0;
    Util::getSinCos(*camera, targetBase_->transform()->position(), sin, cos);
    turn(sin > 0 ? 90 : -90);
    // The more the target lies ahead, the more its real height counts instead of one made from the
    // angle. With a height of 1080, cos = 0.7 and seen.y = 0.5, the heights are 92.5 and 0 and the
    // weight is 0.6, so y = 37.
    const float y = engine::lerp(cos * upDown - 100, size.y * seen.y - size.y / 2, (cos - 0.2f) * 1.2f);
    transform()->setLocalPosition({sin > 0 ? side : -side, y, 0});
}

// --- lost

void UIJamming::fields(engine::Fields& f) { f("anim_", anim_); }
void UIJamming::stop() {
    isActive_ = false;
    UILockBase::stop();
}
void UIJamming::eachUpdate() {
    if (!isActive_) return;
    // It ends when the animation's time reaches 1, or earlier if the target dies or can be aimed
    // at again. Without an animator it ends on its first update.
    if (!anim_ || anim_->current().time >= 1 || !IsTargetAlive() || TargetUnit()->EnableLock()) return stop();
    // In a pause it is parked and not stopped, so it comes back afterwards.
    Common::AppTime::Instance()->IsPause() ? goOutScreen() : updatePosition();
}

// --- the core

void UILockVColony::fields(engine::Fields& f) { f.operation<&UILockVColony::stop>("stop", this); }
void UILockVColony::setup(VMediumCtrl* target, std::function<void()> onDestroy) {
    target_ = target;
    onDestroy_ = std::move(onDestroy);
}
void UILockVColony::stop() { engine::destroy(object()); }
void UILockVColony::destroyed() {
    // The callback hangs on the destruction and not on stop, so it also runs when something else
    // destroys the object.
    if (onDestroy_) onDestroy_();
}
void UILockVColony::eachUpdate() {
    if (!target_ || !target_->isInnerCamera) return transform()->setLocalPosition(UILockBase::invisiblePos_g);
    const Vector2 place = target_->viewportPoint.xy();
    // Both anchors on one viewport point place it independently of the canvas size: (0.5, 0.25) is
    // half across and a quarter up. Clearing the anchored position then removes the offset left by
    // invisiblePos_g.
    rectTransform()->setAnchors(place, place);
    rectTransform()->setAnchoredPosition({});
}

}
