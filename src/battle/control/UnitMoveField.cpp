// Keeps a character within the field, and at a sensible height beside her target.
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

using engine::Quaternion;
using engine::Vector3;

// The field is a cylinder round the world's origin.
Vector3 UnitMoveCtrl::clampMoveLimitPosition(Vector3 position, bool& failedRadius, bool& failedHeight) {
    failedRadius = failedHeight = false;
    const UnitManager* units = UnitManager::Instance();
    if (!units) return position;
    const float height = units->MovableHeight, radius = units->MovableRadius;
    failedHeight = position.y < -height || position.y > height;
    const engine::Vector2 flat{position.x, position.z};
    // Only x and z count here, and the rim itself is still inside. With radius 10 and height 5,
    // (12, 3, 0) fails the radius alone and comes back as (10, 3, 0). In the flat vectors y holds
    // the world's z.
    failedRadius = flat.lengthSquared() > radius * radius;
    const engine::Vector2 inside = failedRadius ? flat.normalized() * radius : flat;
    return {inside.x, std::max(-height, std::min(position.y, height)), inside.y};
}

// Slows a move the further it leads past the rim. With a range of 20, 5 units over give lerp(1,
// 0.01, 0.25), about 0.75, and from 20 on it stays at 0.01. The flag must belong to the same
// position, or the overshoot could turn negative.
float UnitMoveCtrl::calcFieldOverMoveRatio(Vector3 position, bool failedRadius, float rangeRadius) {
    constexpr float slowest = 0.01f;
    const UnitManager* units = UnitManager::Instance();
    if (!failedRadius || !units) return 1;
    if (rangeRadius <= 0) return slowest;
    const float over = engine::Vector2{position.x, position.z}.length() - units->MovableRadius;
    return engine::lerp(1, slowest, std::min(over, rangeRadius) / rangeRadius);
}

// Where the warning shows up: outside of what she runs into.
static void placeEffect(bool failedRadius, bool failedHeight, float centreY, Vector3& position, Quaternion& rotation) {
    constexpr float FIELD_LIMIT_EFFECT_OFFSET = 1.4f;
    if (failedRadius) {
        rotation = Quaternion::look(-position);
        // Height is taken out before normalizing, so the 1.4 goes straight outwards; then her
        // centre's height is put in. When both limits fail, the radius decides.
        position.y = 0;
        position += position.normalized() * FIELD_LIMIT_EFFECT_OFFSET;
        position.y = centreY;
    } else if (failedHeight) {
        rotation = Quaternion::euler(90, 0, 0);
        position.y += position.y > 0 ? FIELD_LIMIT_EFFECT_OFFSET : -FIELD_LIMIT_EFFECT_OFFSET;
    }
}

// Raises her to the floor, then warns and pulls her back if she is outside the field. Without an
// action controller even the floor is not applied.
void UnitMoveCtrl::checkMoveLimit(Vector3& position) {
    const UnitBase& unit = *parentUnit_;
    if (!unit.ActionCtrl()) return;
    if (const UnitManager* units = UnitManager::Instance()) position.y = std::max(position.y, units->MovableFloor);
    bool failedRadius = false, failedHeight = false;
    const Vector3 inside = clampMoveLimitPosition(position, failedRadius, failedHeight);
    if (!failedRadius && !failedHeight) {
        isOverReasonAttack = isOverFieldLimit = false;
        return;
    }
    Vector3 effectPosition = position;
    Quaternion effectRotation;
    placeEffect(failedRadius, failedHeight, unit.getCenter().y, effectPosition, effectRotation);

    const bool isAttack = unit.ActionCtrl()->getAttackState() == PlayerAttackState::Attack;
    const bool isHeld = !isAttack && !eventMove_.isExecEventMove(); // those two may lead her out
    if (isAttack) isOverReasonAttack = true;
    // Held at the edge, she sets off the warning only if she pushes, is knocked back or is
    // restricted; resting against it stays silent.
    if (!isHeld || moveForce_ > fieldEffectForceThreshold_ || unit.getKnockBackForce() > 0 || unit.isActionRestrict())
        playFieldLimitEffect(effectPosition, effectRotation, false, isAttack);
    // Runs after the flag was set, so an attack that leads out by 0.8 doesn't count as one, while
    // 1.5 does (2.25 against 1).
    if ((position - inside).lengthSquared() <= resetReasonThres * resetReasonThres) isOverReasonAttack = false;
    isOverFieldLimit = true;
    if (isHeld) position = lerp(position, inside, adjustLerpScale);
}

void UnitMoveCtrl::playFieldLimitEffect(Vector3 position, Quaternion rotation, bool pushBack, bool isAttack) {
    if (fieldEffectTime_ > 0) return;
    if (auto* effects = EffectManager::Instance())
        effects->playOneShot("eff1_0147_01", nullptr, position, rotation, Vector3::one());
    fieldEffectTime_ = isAttack ? fieldEffectIntervalAttack_ : fieldEffectInterval_;
    parentUnit_->playSE(pushBack ? "se_object_collision_01" : "se_map_corner_01", true);
}

// --- the target's height

using AdjustType = LockTargetYAdjustType;

// All gives each target Strong, even one whose own type is Ground; Part leaves it to the target.
// Weak makes adjustYForLockTargetIfNeeded return the position as it is.
static AdjustType getYAdjustType(const TargetBase* target, const BattleDefines& defines) {
    if (!target) return AdjustType::Weak;
    switch (defines.lockTargetYAdjustApplyRangeType) {
    case LockTargetYAdjustApplyRangeType::All: return AdjustType::Strong;
    case LockTargetYAdjustApplyRangeType::Part: return target->yAdjustType;
    default: return AdjustType::Weak;
    }
}

// Going round the target climbs towards its height; going to it or away scales the way up and down.
static float getYAdjust(Vector3 way, Vector3 toTarget, const BattleDefines& d) {
    // Turns the way so that the target lies straight ahead; x is then the sideways part. The climb
    // is taken from it and stops at the target's height: 2 to the side at a ratio of 0.5 climb 1.
    const float side = (Quaternion::fromTo(toTarget, Vector3::forward()) * way).x;
    float dy = engine::moveTowards(0, toTarget.y, std::abs(side) * d.lockTargetYAdjustHorizontalToYRatio);
    float ratio = d.lockTargetYAdjustForwardRatio;
    if (dot(way, toTarget) < 0) {
        const float threshold = d.lockTargetYAdjustBackDistanceThreshold;
        const float far = threshold == 0 ? 1 : toTarget.lengthSquared() / (threshold * threshold);
        ratio = engine::lerp(d.lockTargetYAdjustBackRatioS, d.lockTargetYAdjustBackRatioE, far);
    }
    // way.y is already part of the position, so just the difference is added: with a ratio of 0.4
    // a rise of 1 gets -0.6, leaving 0.4.
    dy += way.y * (ratio - 1);
    const float most = std::abs(toTarget.y);
    // Clamped only when it leads towards the target's height, so that it can't overshoot; a
    // correction away from it passes whole.
    return toTarget.y * dy > 0 ? std::clamp(dy, -most, most) : dy;
}

Vector3 UnitMoveCtrl::adjustYForLockTargetIfNeeded(Vector3 previous, Vector3 position) const {
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    const TargetBase* target = lock ? lock->getLockTarget() : nullptr;
    const BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!target || !defines) return position;
    const Vector3 way = position - previous;
    switch (getYAdjustType(target, *defines)) {
    case AdjustType::Strong: {
        const Vector3 there = lock->getLastTargetPosition();
        const UnitManager* units = UnitManager::Instance();
        const float highest =
            std::max(0.f, (units ? units->MovableHeight : 0) - defines->lockTargetYAdjustMovableHeightMargin);
        if (std::abs(there.y) <= highest) position.y += getYAdjust(way, there - position, *defines);
        return position;
    }
    case AdjustType::Ground:
        // Replaces y instead of adding to it, so the move's own rise is dropped: from 3, a way of
        // 2 at a ratio of 0.5 ends at 2, and standing still keeps the height.
        position.y = engine::moveTowards(previous.y, 0, way.length() * defines->lockTargetGroundYAdjustRatio);
        return position;
    default: return position;
    }
}
