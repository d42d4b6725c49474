// Orders that move an enemy, its model or one of its nodes.
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionAxisTypeHelper.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include <cmath>

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using K = UnitActionOrderParamKey;
using Axis = UnitActionAxisTypeHelper;
using Interpolate = UnitActionInterpolateType;

// To a place: `way` is what is left of it.
void EnemyActionCtrl::moveTo(ActionTransformInfo& record, OrderController& orderCtrl, Vector3 way) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    float rate = rateOf(orderCtrl);
    // When hardly anything is left there is no move, which also keeps the division by the length
    // from meeting zero. The rate is still stored below, so the next step goes on from the right
    // value.
    if (UnitActionUtility::isEnable(way)) {
        if (type == Interpolate::Speed) {
            // The cap stops it from overshooting: at speed 6 and a step of 0.02 seconds it can go
            // 0.12, but with 0.1 left it goes just 0.1.
            const float step = rate * cache.getOrderParamAsFloat(K::Speed) * AppTime::DeltaTime();
            record.addAccel(way * std::min(1.0f, step / way.length()));
        } else if (type == Interpolate::Coeff) {
            record.addMove(way * cache.getOrderParamAsFloat(K::Interpolation));
        } else {
            rate = getNextInplRate(type, orderCtrl, rate);
            // advanceRate needs the rate of the last step, so orderCtrl.f may be overwritten only
            // after this.
            record.addMove(way * advanceRate(orderCtrl.f, rate));
        }
    }
    orderCtrl.f = rate;
}

// From a start to a goal that may both be new in each step.
void EnemyActionCtrl::moveOn(OrderController& orderCtrl, Vector3 way, float rate) {
    ActionTransformInfo& record = *getTransformInfo(false);
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    const float length = way.length(), before = orderCtrl.f;
    // The length is checked because it divides the step below; a way of zero length moves nothing
    // and just stores the rate.
    if (type == Interpolate::Speed && length > 0) {
        const float step = rate * cache.getOrderParamAsFloat(K::Speed) * AppTime::DeltaTime();
        record.addAccel(way * std::min(1.0f, step / length));
    } else if (type == Interpolate::Coeff) {
        record.addMove(way * std::min(1.0f, cache.getOrderParamAsFloat(K::Interpolation) * AppTime::DeltaRatio()));
    } else if (type == Interpolate::Liner || type == Interpolate::Lerp || type == Interpolate::Smooth) {
        rate = getNextInplRate(type, orderCtrl, rate);
        // Without the flag the way is measured anew and is what is left. With it, start and goal
        // stay fixed and the way is the whole one, so a rise of the rate from 0.2 to 0.5 adds 0.3
        // of it. Once the rate has reached 1, nothing more is added.
        if (!cache.getOrderParamAsBool(K::FirstVectorFlag))
            record.addMove(way * advanceRate(before, rate));
        else if (before < 1)
            record.addMove(way * (rate - before));
    }
    orderCtrl.f = rate;
}

void EnemyActionCtrl::orderOperateMovePosition(Operate, OrderController& orderCtrl) {
    ActionTransformInfo* record = recordOf(orderCtrl);
    if (!record || !record->Transform()) return;
    const auto axis = orderCtrl.cache->getOrderParamAsEnum<UnitActionAxisType>(K::AxisType);
    // The way is measured from the present position at each call, so moves made by others in
    // between are taken into account.
    const Vector3 way = orderCtrl.cache->getOrderParamAsVector3(K::Position) - record->Position();
    moveTo(*record, orderCtrl, Axis::apply(Axis::convertForMovePosition(axis), way));
}

void EnemyActionCtrl::orderOperateMoveParallel(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    const bool isLocal = cache.getOrderParamAsBool(K::LocalTransFlag);
    ActionTransformInfo& record = *getTransformInfo(isLocal);
    Vector3 way = cache.getOrderParamAsVector3(K::Position);
    // A way that isn't local turns with the anchor's full rotation if the flag is set. Otherwise
    // it follows only the heading, so a tilted enemy still moves level.
    if (!isLocal)
        way = (cache.getOrderParamAsBool(K::SubjectiveFlag) ? unitAnchor_->rotation()
                                                            : Quaternion::euler(0, baseAngles().y, 0)) *
              way;
    float rate = rateOf(orderCtrl);
    if (type == Interpolate::Speed) {
        // Here the position parameter is a velocity: 3 ahead at a rate of 0.5 adds 0.03 in a step
        // of 0.02 seconds.
        record.addAccel(way * std::min(1.0f, rate) * AppTime::DeltaTime());
    } else if (type != Interpolate::Coeff) {
        // Out and back, and for Loop to the other side: always with the plain sine.
        const float sine = std::sin(rate * 3.1415927f);
        // Round reaches the full way at a rate of 0.5 and is back at 1. Loop keeps the sign, so
        // between 1 and 2 it goes to the other side.
        rate = type == Interpolate::Round  ? std::abs(sine)
               : type == Interpolate::Loop ? sine
                                           : getNextInplRate(type, orderCtrl, rate);
        // Just the difference from the last shaped rate is added, and that shaped rate is what
        // orderCtrl.f keeps here. When Round goes from 0.5 to 0.75, the rate falls from 1 to about
        // 0.71 and the move is about -0.29 of the way.
        record.addMove(way * (rate - orderCtrl.f));
    }
    orderCtrl.f = rate;
}

void EnemyActionCtrl::orderOperateMoveRelative(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const bool isSubjective = cache.getOrderParamAsBool(K::SubjectiveFlag);
    // Moves already gathered in the record count, so this order starts from where they lead.
    const Vector3 now = basePosition_ + getTransformInfo(false)->Move();

    Vector3 forward = Vector3::forward(), up = Vector3::up();
    // Without a reference the world's axes stay in use, so a lost target or ship doesn't stop the
    // order.
    const auto referTo = [&](const engine::Transform* other) {
        if (!other) return;
        forward = other->forward();
        if (isSubjective) up = other->up();
    };
    switch (cache.getOrderParamAsEnum<UnitActionReferType>(K::VectorReferType)) {
    case UnitActionReferType::Lock:
        if (const TargetBase* target = enemyBase_->LastTarget())
            if (target->getUnitBase()) referTo(target->getUnitBase()->transform());
        break;
    case UnitActionReferType::Self: referTo(enemyBase_->transform()); break;
    case UnitActionReferType::Diff: forward = lookTarget_ - now; break;
    case UnitActionReferType::DiffR: forward = now - lookTarget_; break;
    case UnitActionReferType::Form:
        if (const engine::Transform* node = enemyBase_->ReferenceNode(); node && node->parent())
            forward = lookTarget_ - node->parent()->position();
        break;
    case UnitActionReferType::Ship:
        if (enemyBase_->ShipUnit()) referTo(enemyBase_->ShipUnit()->transform());
        break;
    }
    // Unless the order is subjective, the offset is laid out level, whatever the height of the
    // target.
    if (!isSubjective) forward.y = 0;
    Vector3 offset;
    // A direction of no length can't be looked along, for instance when Diff points straight up
    // and has just been flattened. The offset then stays zero and the goal is moveTarget_ itself.
    if (UnitActionUtility::isEnable(forward))
        offset = Quaternion::look(forward, up) * cache.getOrderParamAsVector3(K::Position);

    // With the flag, goal and start are fixed at Invoke; without it they follow the targets. For
    // Diff with the enemy at 0, both targets 20 ahead and an offset of -5 in z, the goal lies at
    // 15.
    if (phase == Operate::Invoke || !cache.getOrderParamAsBool(K::FirstVectorFlag)) {
        orderCtrl.v3[0] = moveTarget_ + offset;
        orderCtrl.v3[1] = now;
    }
    const auto axis = Axis::convertForMoveRelative(cache.getOrderParamAsEnum<UnitActionAxisType>(K::AxisType),
                                                   cache.getOrderParamAsBool(K::HorizontalFlag));
    moveOn(orderCtrl, Axis::apply(axis, orderCtrl.v3[0] - orderCtrl.v3[1]), std::min(rateOf(orderCtrl), 1.0f));
}

void EnemyActionCtrl::orderOperateMoveSymmetry(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    if (phase == Operate::Invoke || !cache.getOrderParamAsBool(K::FirstVectorFlag)) {
        Vector3 &goal = orderCtrl.v3[0], &start = orderCtrl.v3[1];
        start = basePosition_;
        goal = moveTarget_;
        // The start is turned around the target, which keeps its distance: 90 degrees leads to a
        // place beside the target, 180 to the one opposite.
        if (const float degrees = cache.getOrderParamAsFloat(K::RatioMoveRotation))
            goal += Quaternion::euler(0, degrees, 0) * (start - moveTarget_);
        // The ratio carries the goal on past the target. From 0 with the target at 10, a ratio of
        // 1 and no turn give 20, while 0 stops at 10. Turn and ratio add up if both are set.
        goal += (moveTarget_ - start) * cache.getOrderParamAsFloat(K::RatioMoveDistance);
    }
    moveOn(orderCtrl, orderCtrl.v3[0] - orderCtrl.v3[1], std::min(rateOf(orderCtrl), 1.0f));
}

void EnemyActionCtrl::orderOperateMoveTracking(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const UnitBase* ship = enemyBase_->ShipUnit();
    if (!ship || phase == Operate::Finish) return;
    // The node gives the position to follow and the anchor the angles. A node found by name takes
    // over both; a name that isn't found leaves them as they are.
    const engine::Transform* node = ship->transform();
    const engine::Transform* anchor = ship->EnemyBase() ? ship->EnemyBase()->Anchor() : nullptr;
    if (const std::string& name = cache.text(K::NodeName); !name.empty())
        if (const engine::Object* found = ship->object()->findBroad(name)) node = anchor = found->transform();
    if (!anchor) anchor = node;

    // Like the links of a chain: a new sample is taken only after the ship has moved on by a link.
    auto& [latest, previous, sampledAt, unused] = orderCtrl.v3;
    // The samples live in orderCtrl.v3, so they last from one step to the next. The depth of the
    // offset is also the length of a link.
    const Vector3 offset = cache.getOrderParamAsVector3(K::Position);
    const float moved = distance(sampledAt, node->position()), link = std::abs(offset.z);
    const bool isChain = cache.getOrderParamAsBool(K::CrueChainFlag);
    const Vector3 angles = UnitActionUtility::clampAngles(anchor->angles());
    float share = 0;
    if (phase == Operate::Invoke) {
        latest = previous = angles;
        sampledAt = node->position();
        // With the flag the enemy is put in its place at once; otherwise Invoke only takes the
        // samples and nothing moves yet.
        share = cache.getOrderParamAsBool(K::InitializeFlag) ? 1.0f : 0.0f;
    } else {
        if (!isChain || moved > link) {
            // The old sample must be passed on before latest is overwritten. Without the chain the
            // angles are taken anew at each step and previous isn't used.
            if (isChain) {
                sampledAt = node->position();
                previous = latest;
            }
            latest = angles;
        }
        const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
        float rate = std::min(rateOf(orderCtrl), 1.0f);
        if (type == Interpolate::Lerp) rate = rateToSine90(rate, cache.getOrderParamAsBool(K::ReverceSineFlag));
        if (type == Interpolate::Liner || type == Interpolate::Lerp)
            share = advanceRate(orderCtrl.f, rate);
        else if (type == Interpolate::Coeff)
            share = std::min(1.0f, cache.getOrderParamAsFloat(K::Interpolation) * AppTime::DeltaRatio());
        orderCtrl.f = rate;
    }
    Vector3 goal = latest;
    // An offset without depth makes the link 0, so the ratio is replaced by 1 and nothing is
    // divided by zero.
    if (isChain) goal += UnitActionUtility::clampAngles(previous - latest) * (link == 0 ? 1 : moved / link);

    ActionTransformInfo& record = *getTransformInfo(false);
    const auto target = cache.getOrderParamAsEnum<UnitActionTargetType>(K::TargetType);
    if (target == UnitActionTargetType::Both || target == UnitActionTargetType::Move)
        record.addMove((node->position() + anchor->rotation() * offset - record.Position()) * share);
    if (target == UnitActionTargetType::Both || target == UnitActionTargetType::Look)
        record.addTurn(UnitActionUtility::clampAngles(goal - record.Angles()) * share);
}

void EnemyActionCtrl::orderOperateMoveClampSafeArea(Operate, OrderController& orderCtrl) {
    ActionTransformInfo& record = *getTransformInfo(false);
    const Vector3 margin = orderCtrl.cache->getOrderParamAsVector3(K::Position), now = record.Position();
    // The margins are added to the area, so negative ones shrink it, at most down to 0. The x of
    // the parameter isn't used.
    const float height = std::max(0.0f, margin.y + UnitManager::Instance()->MovableHeight),
                radius = std::max(0.0f, margin.z + UnitManager::Instance()->MovableRadius);
    Vector3 inside = now;
    // Comparing squares covers both signs: with a height of 30, a y of -40 becomes -30.
    if (height * height <= now.y * now.y) inside.y = now.y < 0 ? -height : height;
    Vector3 flat{now.x, 0, now.z};
    // The area is a cylinder around the world's origin, so only x and z count here. With a radius
    // of 50, a place at x 60 and z 80 is 100 away and comes back to 30 and 40.
    if (flat.lengthSquared() >= radius * radius) {
        flat = flat.normalized() * radius;
        inside.x = flat.x;
        inside.z = flat.z;
    }
    // Inside the area the way is zero and moveTo adds nothing. From outside, the enemy is led back
    // as the interpolation says, not necessarily in one step.
    moveTo(record, orderCtrl, inside - now);
}
