// Orders that turn an enemy, its model or one of its nodes.
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionAxisTypeHelper.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include <cmath>

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using K = UnitActionOrderParamKey;
using Axis = UnitActionAxisTypeHelper;
using Interpolate = UnitActionInterpolateType;

static constexpr auto wrapped = UnitActionUtility::clampAngles;

Vector3 UnitActionAxisTypeHelper::getNextTurnTargetDiffAngles(Type type, Vector3 before, Vector3 offset,
                                                              Vector3 baseDiff) {
    // For X and Y, the axis that doesn't follow the target is steered to the offset as an angle of
    // its own. With type Y, offset.x 30 and a present 10, x turns by 20; an offset of 0 means
    // leave it, not turn to zero.
    const auto fixed = [&](int axis) {
        return offset[axis] == 0 ? 0 : UnitActionUtility::clampAngle(offset[axis] - before[axis]);
    };
    const float x = baseDiff.x + offset.x, y = baseDiff.y + offset.y;
    // XY adds the offset to the way on both axes. Types without a case ignore it and keep the
    // plain way.
    switch (type) {
    case Type::XY: return {x, y, baseDiff.z};
    case Type::X: return {x, fixed(1), baseDiff.z};
    case Type::Y: return {fixed(0), y, baseDiff.z};
    default: return baseDiff;
    }
}

Vector3 EnemyActionCtrl::rotateToYaw(float yaw, Vector3 turn, float offsetZ, float rate) const {
    // With a yaw rate the enemy leans into its turn: the lean wanted is turn.y * yaw, held within
    // 90 degrees either side, plus offsetZ, and the present roll is taken off. A turn of 30 with
    // yaw 0.5 and a roll of 5 adds 10 to z, or 1 at a rate of 0.1. Without a yaw rate only offsetZ
    // counts, and rate is not applied.
    if (yaw != 0)
        turn.z +=
            UnitActionUtility::clampAngle(std::clamp(turn.y * yaw, -90.0f, 90.0f) + offsetZ - baseAngles().z) * rate;
    else if (offsetZ != 0)
        turn.z = UnitActionUtility::clampAngle(turn.z + offsetZ - baseAngles().z);
    return turn;
}

// Which share of the way that is left an order turns now. Round and Loop don't.
float EnemyActionCtrl::turnStep(const OrderController& orderCtrl, Vector3 way, float& rate) const {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    switch (type) {
    case Interpolate::Speed: {
        // Speed is in degrees per second and becomes a share of the way: 45 over 0.1 seconds with
        // 90 degrees left gives 0.05, which is 4.5 degrees. The limit of 1 prevents overshooting,
        // and the test of length a division by zero.
        const float length = way.length();
        return length > 0 ? std::min(1.0f, rate * cache.getOrderParamAsFloat(K::Speed) * AppTime::DeltaTime() / length)
                          : 0;
    }
    case Interpolate::Liner:
    case Interpolate::Lerp:
    // rate goes back to the caller as the new progress, while orderCtrl.f still holds the old one.
    // Callers must therefore store it in f only after this call.
    case Interpolate::Smooth: rate = getNextInplRate(type, orderCtrl, rate); return advanceRate(orderCtrl.f, rate);
    // Coeff ends here with 0 too; callers work out its share themselves.
    default: return 0;
    }
}

// Of who looks that way and stands upright.
static Vector3 anglesOf(Vector3 direction) {
    // Turns radians into degrees. Looking up gives a negative x: (0, 1, 1) becomes (-45, 0, 0).
    // Straight up or down has no heading, so y is set to 0.
    constexpr float Degrees = 57.29578f;
    const float flat = std::hypot(direction.x, direction.z);
    return {-std::atan2(direction.y, flat) * Degrees, flat > 0 ? std::atan2(direction.x, direction.z) * Degrees : 0, 0};
}

void EnemyActionCtrl::orderOperateTurnDirect(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    ActionTransformInfo* record = recordOf(orderCtrl);
    if (!record || !record->Transform()) return;
    // It keeps its own account, whatever others do to the record.
    auto& [angles, goal, unused, unused2] = orderCtrl.v3;
    // Start and goal are taken once and live on in orderCtrl.v3, to which angles and goal are
    // references. A later phase continues from there and not from the record.
    if (phase == Operate::Invoke) {
        angles = record->Angles();
        goal = cache.getOrderParamAsVector3(K::Angles);
    }
    float rate = std::min(rateOf(orderCtrl), 1.0f);
    // Coeff takes the same share of what is left on each call, whatever the frame time: 0.1 of 100
    // degrees turns 10, then 9.
    if (const Vector3 way = wrapped(goal - angles); UnitActionUtility::isEnable(way))
        angles += way * (cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType) == Interpolate::Coeff
                             ? cache.getOrderParamAsFloat(K::Interpolation)
                             : turnStep(orderCtrl, way, rate));
    // Written even when nothing is left to turn, so the order holds its angles against other
    // changes while it runs.
    record->Angles(angles);
    orderCtrl.f = rate;
}

void EnemyActionCtrl::orderOperateTurnTarget(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    ActionTransformInfo* record = recordOf(orderCtrl);
    if (!record || !record->Transform()) return;

    // Stays the origin when the reference node or its parent or the ship is missing, and for types
    // without a case.
    Vector3 from;
    const auto refer = cache.getOrderParamAsEnum<UnitActionReferType>(K::VectorReferType);
    switch (refer) {
    case UnitActionReferType::Lock: from = enemyBase_->LastTargetPosition(); break;
    case UnitActionReferType::Self: from = record->Transform()->position(); break;
    case UnitActionReferType::Diff:
    case UnitActionReferType::DiffR: from = basePosition_; break;
    case UnitActionReferType::Form:
        if (const engine::Transform* node = enemyBase_->ReferenceNode(); node && node->parent())
            from = node->parent()->position();
        break;
    case UnitActionReferType::Ship:
        if (enemyBase_->ShipUnit()) from = enemyBase_->ShipUnit()->transform()->position();
        break;
    }
    // DiffR swaps the two ends and so looks away from the target.
    Vector3 direction = refer == UnitActionReferType::DiffR ? from - lookTarget_ : lookTarget_ - from;
    // When both points coincide there is no direction to take angles from; the enemy's own forward
    // serves instead.
    if (!UnitActionUtility::isEnable(direction)) direction = enemyBase_->transform()->forward();

    const auto axis = Axis::convertForTurnTarget(cache.getOrderParamAsEnum<UnitActionAxisType>(K::AxisType),
                                                 cache.getOrderParamAsBool(K::HorizontalFlag));
    const Vector3 offset = cache.getOrderParamAsVector3(K::Angles);
    // The direction is in world space, so it is compared with the global angles. The record's own
    // angles are needed only for X and Y, where one axis is steered to a fixed angle.
    Vector3 way = anglesOf(direction) - record->GlobalAngles();
    const bool isFixed = axis == UnitActionAxisType::X || axis == UnitActionAxisType::Y;
    way = wrapped(Axis::getNextTurnTargetDiffAngles(axis, isFixed ? record->Angles() : Vector3(), offset, way));
    way = rotateToYaw(cache.getOrderParamAsFloat(K::YawRate), way, offset.z, 1);

    float rate = std::min(rateOf(orderCtrl), 1.0f);
    if (UnitActionUtility::isEnable(way)) {
        if (cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType) == Interpolate::Coeff) {
            const float speed = cache.getOrderParamAsFloat(K::Speed), length = way.length();
            // Here the share grows with the way, unlike in orderOperateTurnDirect: 0.01 with 50
            // degrees left gives 0.5, so 25 degrees. A Speed of 90 over 0.1 seconds then allows
            // only 9 degrees, a share of 0.18.
            float share = std::min(1.0f, cache.getOrderParamAsFloat(K::Interpolation) * length);
            if (speed > 0) share = std::min(share, speed * AppTime::DeltaTime() / length);
            record->addTurn(way * share);
        } else {
            record->addTurn(way * turnStep(orderCtrl, way, rate));
        }
    }
    orderCtrl.f = rate;
    // Set on each call, even if nothing was turned.
    record->limitAngle = cache.getOrderParamAsFloat(K::LimitAngle);
}

void EnemyActionCtrl::orderOperateTurnAngles(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    ActionTransformInfo* record = recordOf(orderCtrl);
    if (!record || !record->Transform()) return;
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    // K::Angles is a turn to make here, not a goal to reach.
    const Vector3 turn =
        rotateToYaw(cache.getOrderParamAsFloat(K::YawRate), cache.getOrderParamAsVector3(K::Angles), 0, 1);
    // Not held to 1 as in the other turn orders; only the Speed branch does that for itself.
    float rate = rateOf(orderCtrl);
    if (type == Interpolate::Speed) {
        // Speed reads the angles as degrees per second.
        record->addTurn(turn * std::min(1.0f, rate) * AppTime::DeltaTime());
    } else if (type != Interpolate::Coeff) {
        rate = getNextInplRate(type, orderCtrl, rate);
        // Only the progress since the last call is added, so the parts sum up to the whole turn
        // when the rate goes from 0 to 1. For 90 degrees, rates of 0.25 and then 1 add 22.5 and
        // 67.5. The old progress must still be in f at this point.
        record->addTurn(turn * (rate - orderCtrl.f));
    }
    orderCtrl.f = rate;
}

void EnemyActionCtrl::orderOperateTurnVector(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    // Faces the way it last moved. Without a movement its own forward is used, which leaves just
    // the offset to turn by.
    const Vector3 direction = UnitActionUtility::isEnable(prevMoveVector_) ? prevMoveVector_.normalized()
                                                                           : enemyBase_->transform()->forward();
    const Vector3 offset = cache.getOrderParamAsVector3(K::Angles);
    // The present roll goes into the goal so that it cancels out in the difference; the lean is
    // left to rotateToYaw, which gets offset.z separately.
    const Vector3 goal = anglesOf(direction) + Vector3(offset.x, offset.y, baseAngles().z);
    // It leans into a bend little by little.
    const Vector3 way =
        rotateToYaw(cache.getOrderParamAsFloat(K::YawRate), wrapped(goal - baseAngles()), offset.z, 0.1f);

    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    float rate = std::min(rateOf(orderCtrl), 1.0f);
    ActionTransformInfo& record = *getTransformInfo(cache.getOrderParamAsBool(K::LocalTransFlag));
    if (type == Interpolate::Coeff)
        record.addTurn(way * cache.getOrderParamAsFloat(K::Interpolation));
    else
        record.addTurn(way * turnStep(orderCtrl, way, rate));
    // The other types need their progress for the next turnStep. Speed and Coeff leave f as it
    // was.
    if (type != Interpolate::Speed && type != Interpolate::Coeff) orderCtrl.f = rate;
}
