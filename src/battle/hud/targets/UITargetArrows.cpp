/*
 * Points to enemies outside the picture and warns of danger from the sides or behind. Each
 * unpaused update clears the arrows' targets, gives left and right their nearest enemy out of
 * sight, and then shows or hides the arrows. A click locks the target found by the latest update.
 * Danger runs separately: playDenger starts a flash on one of the three arrows, and the arrow's
 * own timer ends it.
 */
#include "battle/hud/targets/UITargetArrows.h"
#include "battle/Util.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Camera.h"
#include "ui/controls/UIButtonEx.h"
#include <limits>

COMPONENT(BattleUI::UITargetArrows)

namespace BattleUI {

using engine::Vector3;

static const engine::Camera* battleCamera() {
    const auto* ctrl = BattleCameraCtrl::Instance();
    return ctrl ? ctrl->getCameraComponent() : nullptr;
}

// --- an arrow

void UITargetArrows::Arrow::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("denger_", denger_);
    f("button", button);
}
void UITargetArrows::Arrow::setDengerActive(bool isActive) {
    // Starts the flash's one second, which update counts; a new danger during the flash starts it
    // afresh.
    if (isActive) time_ = 0;
    if (denger_) denger_->setActive(isActive);
}
void UITargetArrows::Arrow::update() {
    if (time_ < 1) {
        time_ += Common::AppTime::DeltaTime();
        if (time_ >= 1) setDengerActive(false);
    }
    if (obj_) obj_->setActive(bool(target));
}

// --- all three

void UITargetArrows::fields(engine::Fields& f) {
    f("left_", left_);
    f("right_", right_);
    f("back_", back_);
    f("backDot_", backDot_);
}

void UITargetArrows::created() {
    using Type = BattleInput::ButtonType;
    // The back arrow gets no button. It gets no target from updateTarget either, so it serves for
    // the danger sign alone.
    BattleButtonSetupUtility::setupButton(left_.button, [this] { onClick(Zone::Left); }, Type::Lock_L);
    BattleButtonSetupUtility::setupButton(right_.button, [this] { onClick(Zone::Right); }, Type::Lock_R);
}

void UITargetArrows::started() {
    if (auto* display = BattleUICtrl::Instance()) {
        display->ButtonCtrl()->addActionButton(left_.button);
        display->ButtonCtrl()->addActionButton(right_.button);
    }
    for (Arrow* arrow : {&left_, &right_, &back_}) {
        arrow->setDengerActive(false);
        if (arrow->obj_) arrow->obj_->setActive(false);
    }
}

void UITargetArrows::updateTarget() {
    for (Arrow* arrow : {&left_, &right_, &back_}) {
        // Infinity lets the first suitable enemy win. The reset in each update also drops enemies
        // that have died or come into view.
        arrow->magnitude = std::numeric_limits<float>::infinity();
        arrow->target = nullptr;
    }
    const UnitManager* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    const engine::Camera* camera = battleCamera();
    if (!player || !player->isAlive || !camera) return;
    const Vector3 from = camera->transform()->position(), ahead = camera->transform()->forward();
    for (const engine::Ref<UnitBase>& enemy : units->getEnemyList()) {
        if (!enemy || !enemy->isPrimary || !enemy->EnableLock() || enemy->HasInnerCameraTarget()) continue;
        const Vector3 place = enemy->transform()->position(), way = place - from;
        // The sign of this cross product on the ground tells the side: looking along (0, 0, 1), an
        // enemy at (5, 0, 0) from the camera gives 5, so right.
        Arrow& arrow = way.x * ahead.z - way.z * ahead.x > 0 ? right_ : left_;
        // The side is judged from the camera, but nearness from the player.
        const float distance = engine::distance(player->transform()->position(), place);
        // An enemy without a target is skipped before its distance is stored, or it would keep out
        // one further away.
        if (distance >= arrow.magnitude || !enemy->getTargetBaseFirst()) continue;
        arrow.magnitude = distance;
        arrow.target = enemy->getTargetBaseFirst();
    }
}

void UITargetArrows::eachUpdate() {
    // A pause also halts the flash, which goes on for the rest of its second afterwards.
    if (Common::AppTime::Instance()->IsPause()) return;
    updateTarget();
    for (Arrow* arrow : {&left_, &right_, &back_}) arrow->update();
}

bool UITargetArrows::onClick(Zone zone) {
    const auto* camera = BattleCameraCtrl::Instance();
    const engine::Transform* owner = camera ? camera->getOwnerTransform() : nullptr;
    // The lock is looked up on the camera's owner, not on the current player that updateTarget
    // measures from.
    UnitLockCtrl* lock = owner ? owner->get<UnitLockCtrl>() : nullptr;
    const Arrow& arrow = getArrow(zone);
    if (!lock || !arrow.target) return false;
    lock->setLockTarget(arrow.target, true);
    return true;
}

void UITargetArrows::playDenger(Vector3 position) {
    const engine::Camera* camera = battleCamera();
    if (!camera) return;
    const Vector3 seen = camera->worldToViewport(position);
    // The depth is needed too, since a point behind the camera can also land between 0 and 1.
    if (seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1 && seen.z > 0) return; // in view
    float sin = 0, cos = 0;
    // At the default backDot_ of -0.7, dangers more than about 134 degrees from straight ahead go
    // to the back arrow; for the others the sign of sin picks the side.
    Util::getSinCos(*camera, position, sin, cos);
    (cos < backDot_ ? back_ : sin > 0 ? right_ : left_).setDengerActive(true);
}

}
