// Orders for motions, actions, colliders, demos and looks, and those that destroy.
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleScriptActionEventType.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UILockCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"

using K = UnitActionOrderParamKey;

// Works at Invoke alone, so the motion is requested once, however long the order lasts.
void EnemyActionCtrl::orderOperateMotion(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto category = cache.getOrderParamAsEnum<EnemyMotionCategoryType>(K::MotionType);
    const int motion = cache.getOrderParamAsInt(K::MotionIndex);
    const float speed = cache.getOrderParamAsFloat(K::Speed);
    orderCtrlCallback(orderCtrl, [&](EnemyActionCtrl& ctrl) {
        if (cache.getOrderParamAsBool(K::ForcePlayFlag))
            ctrl.enemyBase_->ForceRequestMotion(category, motion, speed);
        else
            ctrl.enemyBase_->RequestMotion(category, motion, speed);
    });
}

// --- actions of its own, its parts and its crew

void EnemyActionCtrl::startAction(const OrderController& orderCtrl, EnemyBase& enemy, float hitPointMin) {
    // A name goes before an index. The index is looked up in the enemy that is to act, so one
    // index can start different actions on different parts.
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const std::string& name = cache.text(K::ActionName);
    enemy.SetMainActionByName(name.empty() ? enemy.getMainActionName(cache.getOrderParamAsInt(K::ActionIndex)) : name,
                              {.excludeSame = cache.getOrderParamAsBool(K::ExcludeSameFlag),
                               .force = cache.getOrderParamAsBool(K::ForcePlayFlag),
                               .hitPointMin = hitPointMin});
}

// Starts an action on the enemy itself, on one part or crew member, or, with a negative
// ChildIndex, on all of them, if need be one after the other. Only parts and crew get the hit
// point limit from the order; the enemy itself gets 0.
void EnemyActionCtrl::orderOperateAction(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<UnitActionPartType>(K::ChildType);
    const int index = cache.getOrderParamAsInt(K::ChildIndex);
    if (type == UnitActionPartType::Self) {
        if (phase == Operate::Invoke) startAction(orderCtrl, *enemyBase_, 0);
        return;
    }
    if (type != UnitActionPartType::Part && type != UnitActionPartType::Crue) return;
    const bool isPart = type == UnitActionPartType::Part, isAll = index < 0;
    // For the whole crew only the living are counted, for a single member the full crew. getCrue
    // is given the same isAll, so that count and lookup go by the same choice.
    const int size = isPart ? enemyBase_->ChildCount() : isAll ? enemyBase_->CrueCountLives() : enemyBase_->CrueCount();
    const auto start = [&](int member, const std::string& id) {
        UnitBase* unit = isPart ? enemyBase_->getChild(member, id) : enemyBase_->getCrue(member, id, isAll);
        if (unit && unit->EnemyBase())
            startAction(orderCtrl, *unit->EnemyBase(), cache.getOrderParamAsFloat(K::HitPoint));
    };
    if (!isAll) {
        if (phase == Operate::Invoke && index < size) start(index, "");
        return;
    }
    const float delay = cache.getOrderParamAsFloat(K::DelaySeconds);
    // Members start in turn, and the count in orderCtrl carries on from call to call, so none
    // starts twice. With a delay of 0.5 and four members, 0.6 seconds give 1.2, rounded to 1, and
    // 0.8 seconds give 1.6, rounded to 2: each starts half a delay before its full multiple.
    // Without a delay all are due at once.
    const int due = delay > 0 ? std::min(size, base::toNearest<int>(elapsed(orderCtrl) / delay)) : size;
    while (orderCtrl.count < due) start(orderCtrl.count++, cache.text(K::ModelName));
}

// --- who can be aimed at

void EnemyActionCtrl::orderOperateEnableLockOn(Operate phase, OrderController& orderCtrl) {
    // The setting outlasts the order; orderOperateDisableLockOn is the one that ends with it.
    if (phase != Operate::Invoke) return;
    const bool enable = orderCtrl.cache->getOrderParamAsBool(K::EnableFlag);
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) { unit.EnableLock(enable); });
}

// Finish switches the lock on whatever it was before Invoke, so a unit that couldn't be aimed at
// earlier can be afterwards.
void EnemyActionCtrl::orderOperateDisableLockOn(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update) return;
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) { unit.EnableLock(phase == Operate::Finish); });
}

// Holds for as long as the order runs: players of this order lose the automatic change of target
// at Invoke and get it back at Finish.
void EnemyActionCtrl::orderOperateDisableRelock(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update) return;
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        if (unit.LockCtrl()) unit.LockCtrl()->IsEnableAutoRetarget = phase == Operate::Finish;
    });
}

// Lets all of this unit's targets stand for one target of a unit further up. A link that is
// missing on the way, or an index past the end, leaves the present aliases as they are; a negative
// index removes them.
void EnemyActionCtrl::orderOperateSetLockAlias(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitBase* unit = unitBase_;
    // Each step goes to the parent or, for an enemy without one, to its ship. Depth 0 stays at the
    // unit itself, so that the alias is one of its own targets.
    for (int depth = orderCtrl.cache->getOrderParamAsInt(K::ParentDepth); depth > 0; --depth) {
        const EnemyBase* enemy = unit->EnemyBase();
        if (!enemy) return;
        unit = enemy->parentUnit() ? enemy->parentUnit() : enemy->ShipUnit();
        if (!unit) return;
    }
    const int index = orderCtrl.cache->getOrderParamAsInt(K::TargetIndex);
    if (index >= int(unit->getTargetBase().size())) return;
    TargetBase* alias = index < 0 ? nullptr : unit->getTargetBase()[size_t(index)].get();
    for (TargetBase* target : unitBase_->getTargetBase())
        if (target) target->aliasTarget_ = alias;
}

// --- what can be hit

void EnemyActionCtrl::setColliderEnabled(const std::string& nodeId, engine::Transform* tr, bool colliderEnabled,
                                         bool ignorePush) {
    // With a name, only a collider on that very node is switched, and ignorePush has no effect. A
    // node that isn't found, or has no collider, changes nothing.
    if (!nodeId.empty()) {
        const engine::Object* node = tr->object()->findBroad(nodeId);
        if (auto* collider = node ? node->get<engine::Collider>() : nullptr) collider->setEnabled(colliderEnabled);
        return;
    }
    // Without a name all colliders beneath the transform are switched. With ignorePush those on
    // this layer keep their state, whether on or off.
    const int pushBack = engine::Layers::named("PushBack");
    for (engine::Collider* collider : tr->object()->getAllInChildren<engine::Collider>())
        if (!ignorePush || collider->object()->layer() != pushBack) collider->setEnabled(colliderEnabled);
}

// In spite of its name this switches colliders off at Invoke and on again at Finish.
void EnemyActionCtrl::orderOperateEnableCollider(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update) return;
    setColliderEnabled(orderCtrl.cache->text(K::NodeName), enemyBase_->transform(), phase == Operate::Finish,
                       orderCtrl.cache->getOrderParamAsBool(K::IgnorePushColliderFlag));
}

// Sets the state that EnableFlag gives instead of flipping the present one, and nothing is put
// back at the end.
void EnemyActionCtrl::orderOperateToggleCollider(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        setColliderEnabled(cache.text(K::NodeName), unit.transform(), cache.getOrderParamAsBool(K::EnableFlag),
                           cache.getOrderParamAsBool(K::IgnorePushColliderFlag));
    });
}

// The animator stands still while the order runs and is switched on at Finish, even if it was off
// before.
void EnemyActionCtrl::orderOperateDisableMotion(Operate phase, OrderController&) {
    if (phase != Operate::Update && enemyBase_->myAnimator())
        enemyBase_->myAnimator()->setEnabled(phase == Operate::Finish);
}

// --- destruction

void EnemyActionCtrl::orderOperateExtermination(Operate phase, OrderController& orderCtrl) {
    // In edit mode no one is destroyed, and any phase sets the mark, not just Invoke.
    if (editMode_) {
        editKill = true;
        return;
    }
    if (phase != Operate::Invoke) return;
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const auto type = cache.getOrderParamAsEnum<UnitActionExterminateType>(K::ExterminationType);
    const int part = cache.getOrderParamAsInt(K::ChildIndex);
    UnitManager& manager = *UnitManager::Instance();
    Units victims; // of its own: whoever is destroyed uses the manager's
    switch (type) {
    // The list stays empty here; the enemy is added further down because withSelf is true for this
    // type.
    case UnitActionExterminateType::Self: break;
    case UnitActionExterminateType::Legion: manager.getEnemyLegion(enemyBase_->legionId, victims); break;
    case UnitActionExterminateType::Group: manager.getEnemyGroup(enemyBase_->groupId, victims); break;
    case UnitActionExterminateType::Parts:
        // ChildIndex is the place in childUnits, counted with the dead and empty ones, so a part
        // keeps its number when others fall. A negative index takes all living parts.
        for (size_t i = 0; i < enemyBase_->childUnits.size(); ++i)
            if (UnitBase* child = enemyBase_->childUnits[i]; child && child->isAlive && (part < 0 || part == int(i)))
                victims.push_back(child);
        break;
    case UnitActionExterminateType::Crues: victims = enemyBase_->CrueUnits(); break;
    case UnitActionExterminateType::All: victims = manager.getEnemyList(); break;
    }
    // For Self the flag doesn't matter; for the other types it decides whether the enemy goes down
    // with the rest.
    const bool withSelf = type == UnitActionExterminateType::Self || cache.getOrderParamAsBool(K::IncludeSelfFlag);
    const auto remove = [&](const UnitBase* unit) {
        const auto place = std::find(victims.begin(), victims.end(), unit);
        if (place != victims.end()) victims.erase(place);
        return place != victims.end();
    };
    const bool hasSelf = std::find(victims.begin(), victims.end(), unitBase_.get()) != victims.end();
    if (withSelf && !hasSelf) victims.push_back(unitBase_);
    // When an enemy found in its own legion, group or the full list is spared, its parts are
    // spared too. They are removed only if the enemy was in the list: an order of type Parts
    // doesn't list it, and its victims must stay.
    if (!withSelf && hasSelf) {
        remove(unitBase_);
        for (const UnitBase* child : enemyBase_->childUnits) remove(child);
    }
    const auto mode = cache.getOrderParamAsEnum<EnemyDestroyMode>(K::EnemyDestroyType);
    const bool withEffect = cache.getOrderParamAsBool(K::PlayEffectFlag);
    // A local copy, so that the comparison below doesn't go back to this controller's member while
    // units are being destroyed.
    const engine::Ref<UnitBase> self = unitBase_;
    // Units that have no hit points left are passed over, so no second destruction is requested
    // for them. With PlayEffectFlag off the second argument is true for the others but false for
    // the enemy itself; with it on, it is false for all.
    for (UnitBase* victim : victims)
        if (victim && victim->isAlive && victim->getHitPoint() > 0 && victim->EnemyBase())
            victim->EnemyBase()->RequestDestroy(mode, !withEffect && victim != self, nullptr);
}

// Both flags hold from Invoke to Finish, and the forced one is set only if the order asks for it.
// Shots already under way are aborted once, at the start.
void EnemyActionCtrl::orderOperateEraseBullets(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update) return;
    const bool isOn = phase == Operate::Invoke;
    unitBase_->isVanishBullet = isOn;
    unitBase_->isForceVanishBullet = isOn && orderCtrl.cache->getOrderParamAsBool(K::ForceVanishFlag);
    if (isOn) enemyBase_->stopShot(false);
}

// --- demos

void EnemyActionCtrl::orderOperateDemo(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    // Falls back to false for all types, even the slow motion ones, but only the end of a cut sets
    // it to true.
    enemyBase_->isDemoFinish = false;
    Battle* battle = Battle::Instance();
    if (!battle) return;
    using Event = BattleScriptActionEventType;
    // The begin event goes out before the cut starts, the end event from the callback. The
    // callback holds the enemy and not this controller, since it may run long after this call.
    const auto play = [&](CutDemoManager::CutType cut, Event begin, Event end, bool isAppear) {
        sendActionEvent(begin);
        // The enemy may fall while the cut plays; the area's script waits for its end all the same.
        battle->CutMan()->play(cut, false, unitBase_, true, [enemy = enemyBase_, end, isAppear] {
            // The battle is asked for anew, as it may be over by then. If the enemy is gone, the
            // end event is sent with no unit.
            if (Battle::Instance())
                Battle::Instance()->AreaMan()->pushActionEvent(enemy ? enemy->UnitBase() : nullptr, end);
            if (!enemy) return;
            enemy->isDemoFinish = true;
            // Only an appearance hands the enemy over to the game; after a defeat or an escape it
            // mustn't be enabled again.
            if (isAppear) enemy->setEnableGame(true);
        });
    };
    switch (orderCtrl.cache->getOrderParamAsEnum<UnitActionDemoType>(K::DemoType)) {
    case UnitActionDemoType::BossAppearInfoBegin:
        play(CutDemoManager::CutType::BossWarning, Event::EnemyAppearDemoStart, Event::EnemyAppearDemoEnd, true);
        break;
    case UnitActionDemoType::BossDefeatInfoBegin:
        battle->CutMan()->setPlayDemoStatus(true); // the area isn't judged before its end
        play(CutDemoManager::CutType::BossDefeated, Event::EnemyDefeatDemoStart, Event::EnemyDefeatDemoEnd, false);
        break;
    // Sends the same events as a defeat, so a script that waits for the defeat demo goes on after
    // an escape as well. Only the cut differs, and the demo status isn't set beforehand.
    case UnitActionDemoType::BossEscapeInfoBegin:
        play(CutDemoManager::CutType::BossEscaped, Event::EnemyDefeatDemoStart, Event::EnemyDefeatDemoEnd, false);
        break;
    case UnitActionDemoType::TutorialSuccess: break;
    // Lasts beyond this order, whose Finish does nothing; it takes an order with SlowMotionEnd to
    // end it from here.
    case UnitActionDemoType::SlowMotionStart: battle->AreaMan()->StartSlowMotion(true); break;
    case UnitActionDemoType::SlowMotionEnd: battle->AreaMan()->EndSlowMotion(); break;
    }
}

// --- looks

void EnemyActionCtrl::orderOperateDissolve(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke)
        enemyBase_->SetActiveDissolve(orderCtrl.actionTime, orderCtrl.cache->getOrderParamAsVector3(K::FinishScale));
}

// Ratio is the value that the appearance runs to, not where it begins, and actionTime is how long
// it takes. The delay is given separately.
void EnemyActionCtrl::orderOperateAppear(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    if (phase == Operate::Invoke)
        enemyBase_->Spawn({.to = cache.getOrderParamAsFloat(K::Ratio),
                           .time = orderCtrl.actionTime,
                           .delay = cache.getOrderParamAsFloat(K::DelaySeconds),
                           .effect = cache.getOrderParamAsBool(K::PlayEffectFlag),
                           .recursive = cache.getOrderParamAsBool(K::RecursiveFlag),
                           .effectName = cache.text(K::EffectName)});
}

void EnemyActionCtrl::orderOperateBreakdown(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke) enemyBase_->Brakedown(orderCtrl.cache->getOrderParamAsFloat(K::Ratio), 2);
}

// This is about invincibility, not visibility. Invoke sets the ratio with DelaySeconds, and Finish
// takes it back to 0 with ReleaseSeconds.
void EnemyActionCtrl::orderOperateInvisibleFlash(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    if (phase == Operate::Invoke)
        enemyBase_->SetInvincible(cache.getOrderParamAsFloat(K::DelaySeconds), cache.getOrderParamAsFloat(K::Ratio));
    else if (phase == Operate::Finish)
        enemyBase_->SetInvincible(cache.getOrderParamAsFloat(K::ReleaseSeconds), 0);
}

// Shows or removes the cursors for weak targets. With EnableFlag they appear at Invoke and go at
// Finish, unless ResidueFlag makes Finish return early and leaves them. Without EnableFlag, Invoke
// already removes them, which clears what an earlier order left behind.
void EnemyActionCtrl::orderOperateWeakTarget(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    BattleUI::BattleUICtrl* ui = BattleUI::BattleUICtrl::Instance();
    const bool isEnd = phase == Operate::Finish;
    if (phase == Operate::Update || !ui || (isEnd && cache.getOrderParamAsBool(K::ResidueFlag))) return;
    const bool isShown = !isEnd && cache.getOrderParamAsBool(K::EnableFlag);
    // A negative index means all targets of the unit; one past the end matches none.
    const int index = cache.getOrderParamAsInt(K::PartsIndex);
    const auto& targets = unitBase_->getTargetBase();
    for (size_t i = 0; i < targets.size(); ++i)
        if (index < 0 || index == int(i))
            isShown ? ui->LockCtrl()->createWeakLockCursor(targets[i]) : ui->LockCtrl()->stopWeakLockCursor(targets[i]);
}
