// Orders for gauges, for level flight and scale, and for how an enemy keeps to its nodes.
#include "battle/Battle.h"
#include "battle/NavigatorManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleScriptActionEventType.h"
#include "battle/areas/WaveManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UILockCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using K = UnitActionOrderParamKey;
using Interpolate = UnitActionInterpolateType;
using Event = BattleScriptActionEventType;

// How long a gauge shows: as long as its order runs, or to the end of the action.
float EnemyActionCtrl::gaugeTime(const OrderController& orderCtrl) const {
    // An order without a time of its own that began at 3 seconds, in an action that finishes at 8,
    // gets 5.
    return orderCtrl.actionTime > 0 ? orderCtrl.actionTime : Action()->FinishTime() - orderCtrl.beganTime;
}

// A negative TargetIndex puts a gauge on each target, any other value only on the target with that
// index. The event and the navigator's call do not depend on a gauge: they also go out when there
// is no UI or the index matches no target.
void EnemyActionCtrl::orderOperateChanceGauge(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    sendActionEvent(Event::EnemyChanceTimeStart);
    const int index = orderCtrl.cache->getOrderParamAsInt(K::TargetIndex);
    const auto& targets = unitBase_->getTargetBase();
    if (BattleUI::BattleUICtrl* ui = BattleUI::BattleUICtrl::Instance())
        for (size_t i = 0; i < targets.size(); ++i)
            if (index < 0 || index == int(i)) ui->LockCtrl()->createChanceGauge(targets[i], gaugeTime(orderCtrl));
    if (auto* navigator = BattleNavigator::NavigatorManager::Instance()) navigator->chanceTimingBoss();
}

// The stop flag is cleared at both ends of the order. Unlike the chance gauge, a negative index
// selects nothing here. The start event is sent before the index is checked, so it goes out even
// if no gauge follows.
void EnemyActionCtrl::orderOperateLimitGauge(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Finish) enemyBase_->IsStopedLimit(false);
    if (phase != Operate::Invoke) return;
    sendActionEvent(Event::EnemyChargeAttackChargeStart);
    enemyBase_->IsStopedLimit(false);
    const int index = orderCtrl.cache->getOrderParamAsInt(K::TargetIndex);
    const auto& targets = unitBase_->getTargetBase();
    BattleUI::BattleUICtrl* ui = BattleUI::BattleUICtrl::Instance();
    if (!ui || index < 0 || index >= int(targets.size())) return;
    // It ends some seconds later, when this controller may be gone.
    ui->LockCtrl()->createLimitGauge(targets[size_t(index)], gaugeTime(orderCtrl), unitBase_->getChargeHitPoint(),
                                     false, [unit = unitBase_](bool isBroken) {
                                         // The battle may also have ended by the time the gauge
                                         // does, in which case no event is sent.
                                         if (Battle::Instance())
                                             Battle::Instance()->AreaMan()->pushActionEvent(
                                                 unit, isBroken ? Event::EnemyChargeAttackChargeBreak
                                                                : Event::EnemyChargeAttackAttackStart);
                                     });
}

// Turns the enemy level while it keeps its heading. The order runs the same way in each phase and
// measures the way afresh on each call, so the way is what is still left, not the whole turn.
void EnemyActionCtrl::orderOperateLevelOff(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    ActionTransformInfo& record = *getTransformInfo(false);
    // Includes the turn already gathered in the record; measured from Rotation alone, that part
    // would be counted again.
    const Quaternion now = Quaternion::euler(record.Turn()) * record.Rotation();
    Vector3 forward = now * Vector3::forward();
    if (forward.x == 0 && forward.z == 0) { // straight up or down: there is no heading that it could keep
        const TargetBase* target = lockCtrl_ ? lockCtrl_->getLockTarget() : nullptr;
        // Without a locked target the heading runs from basePosition_ to the origin.
        forward = (target ? target->transform()->position() : Vector3()) - basePosition_;
    }
    forward.y = 0;
    forward = forward.normalized();
    // The direction is still zero when the target, or the origin in its place, lies straight above
    // or below the base. A fixed heading then gives Quaternion::look something to work with.
    if (forward.lengthSquared() == 0) forward = Vector3::forward();
    // The goal has no pitch and no roll. An enemy with a pitch of 30, a yaw of 90 and a roll of 10
    // gets a way of -30, 0, -10.
    const Vector3 way = UnitActionUtility::clampAngles(Quaternion::look(forward).euler() - now.euler());

    const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
    float rate = std::min(1.0f, rateOf(orderCtrl));
    if (type == Interpolate::Coeff) {
        // A fixed share of what is left on each call: with 0.5, a way of 40 degrees becomes 20 and
        // then 10 if nothing else turns the enemy.
        record.addTurn(way * cache.getOrderParamAsFloat(K::Interpolation));
    } else if (type == Interpolate::Speed) {
        record.addTurn(way * turnStep(orderCtrl, way, rate));
    } else {
        rate = getNextInplRate(type, orderCtrl, rate);
        // orderCtrl.f still holds the rate of the call before, which advanceRate needs beside the
        // new one. Storing the new rate first would lose the step between them.
        record.addTurn(way * advanceRate(orderCtrl.f, rate));
        orderCtrl.f = rate;
    }
}

// Moves the local scale of a node toward the wanted one. An empty NodeName means the enemy's own
// record instead of a node's.
void EnemyActionCtrl::orderOperateScaleChange(Operate, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const std::string& name = cache.text(K::NodeName);
    ActionTransformInfo* record = name.empty() ? getTransformInfo(true) : getNodeTransformInfo(name, true);
    if (!record || !record->Transform()) return;
    engine::Transform& node = *record->Transform();
    // Taken per axis from the present scale, so it shrinks as the node comes closer to the goal.
    const Vector3 way = cache.getOrderParamAsVector3(K::Scale) - node.localScale();
    float rate = rateOf(orderCtrl);
    if (UnitActionUtility::isEnable(way)) {
        const auto type = cache.getOrderParamAsEnum<Interpolate>(K::InterpolateType);
        float share;
        if (type == Interpolate::Coeff) {
            // With 0.25, a scale going from 1 to 3 passes 1.5 and then 1.875; the steps grow
            // smaller and the speed depends on how often the order is called.
            share = cache.getOrderParamAsFloat(K::Interpolation);
        } else if (type == Interpolate::Speed) {
            share = turnStep(orderCtrl, way, rate);
        } else {
            rate = getNextInplRate(type, orderCtrl, rate);
            share = advanceRate(orderCtrl.f, rate);
        }
        node.setLocalScale(node.localScale() + way * share);
    }
    // Stored even when the scale already fits. If the scale is changed later while the order runs,
    // the next share then counts from the latest rate and not from an old one.
    orderCtrl.f = rate;
}

// --- settings that stay

void EnemyActionCtrl::orderOperateSetDefaultShot(Operate phase, OrderController& orderCtrl) {
    // Finish does not put the earlier index back, so the setting outlives the order.
    if (phase == Operate::Invoke) enemyBase_->defaultShotIndex = orderCtrl.cache->getOrderParamAsInt(K::ShotIndex);
}

void EnemyActionCtrl::orderOperateSetShotIndexFallback(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke)
        enemyBase_->isEnableShotIndexFallback = orderCtrl.cache->getOrderParamAsBool(K::EnableFlag);
}

void EnemyActionCtrl::orderOperateSetAttachNodeType(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke)
        enemyBase_->SetReferenceNode(orderCtrl.cache->getOrderParamAsEnum<EnemyNodeType>(K::NodeType),
                                     orderCtrl.cache->getOrderParamAsFloat(K::Interpolation));
}

void EnemyActionCtrl::orderOperateSetTargetTraceNode(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const std::string& name = cache.text(K::NodeName);
    // Only a node that has a transform record can be added or removed.
    if (phase != Operate::Invoke || !getNodeTransformInfo(name, false)) return;
    // A second order for the same node replaces its speed, and erasing a node that is not traced
    // does nothing.
    if (cache.getOrderParamAsBool(K::EnableFlag))
        targetTraceNodes_[name] = cache.getOrderParamAsFloat(K::Speed);
    else
        targetTraceNodes_.erase(name);
}

void EnemyActionCtrl::orderOperateSetLimitAngle(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    ActionTransformInfo* record =
        phase == Operate::Invoke ? getNodeTransformInfo(cache.text(K::NodeName), false) : nullptr;
    if (!record) return;
    // Zero on all three axes stands for no limit, so an order with zeros lifts an earlier one. A
    // vector such as 0, 30, 0 is kept whole, its zeros included. The limit and its offset are set
    // independently of each other.
    const auto unlessZero = [](Vector3 v) { return v == Vector3() ? std::nullopt : std::optional(v); };
    record->limitAngles = unlessZero(cache.getOrderParamAsVector3(K::LimitAngles));
    record->limitOffsetAngles = unlessZero(cache.getOrderParamAsVector3(K::Angles));
}

void EnemyActionCtrl::orderOperateSendActionEvent(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke) sendActionEvent(orderCtrl.cache->text(K::ActionEventName));
}

void EnemyActionCtrl::orderOperateAnySignal(Operate phase, OrderController& orderCtrl) {
    const auto signal = orderCtrl.cache->getOrderParamAsEnum<UnitActionAnySignalType>(K::AnySignalType);
    // Other signal values do nothing here.
    if (phase == Operate::Invoke && signal == UnitActionAnySignalType::SetVcolonyBossAppear && WaveManager::Instance())
        WaveManager::Instance()->setVMediumBossAppear();
}
