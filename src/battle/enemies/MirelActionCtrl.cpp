/*
 * Plays the orders of an action on a unit by calling its own controls for moving, shooting,
 * attacking, charging and skills. The constructor fetches these controls from the main control and
 * then hands the action to the base class. The handlers receive a phase: Invoke starts something,
 * Update keeps it going, and Finish ends it or lets it go. What an order wants in detail is read
 * from its cache. Shooting and attacking share isDue, which keeps its count of repeats in the
 * order itself, and the movement handlers aim by the lock target.
 */
#include "battle/enemies/MirelActionCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include <cmath>

using engine::Quaternion;
using engine::Vector3;
using K = UnitActionOrderParamKey;

// In the initialisers, mainCtrl means the parameter and not the member. It is dereferenced at
// once, so it must not be null.
MirelActionCtrl::MirelActionCtrl(UnitMainCtrl* mainCtrl, UnitActionData* unitAction)
    : ActionCtrlBase(mainCtrl->get<UnitBase>(), false),
      mainCtrl(mainCtrl),
      moveCtrl(mainCtrl->get<UnitMoveCtrl>()),
      actionCtrl(mainCtrl->get<PlayerActionCtrl>()),
      chargeCtrl(mainCtrl->get<UnitChargeCtrl>()),
      skillCtrl(mainCtrl->get<UnitSkillCtrl>()) {
    SetAction(unitAction);
}

MirelActionCtrl::~MirelActionCtrl() = default;

// An order that waits for the end of a skill is let through only while no special skill is
// running. Other orders are left to the base class.
bool MirelActionCtrl::checkOrderMain(const OrderController& orderCtrl, CheckParam param) {
    if (orderCtrl.invoke == UnitActionInvokeType::SkillEnd) return !skillCtrl->IsExecSpSkill();
    return ActionCtrlBase::checkOrderMain(orderCtrl, param);
}

// Does not look at the phase, so the target is copied at each call. Without a player, or if the
// player has no lock control, the present target stays.
void MirelActionCtrl::orderOperateLockOnSame(Operate, OrderController&) {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    if (player && player->LockCtrl()) lockCtrl_->setLockTarget(player->LockCtrl()->getLockTarget(), false);
}

// The position is taken as an offset from the unit's own view, not as a place in the world.
// Direction and length are passed on separately: an offset of (0, 0, 5) is the direction (0, 0, 1)
// with length 5. With a locked target the offset is turned towards it, otherwise it follows the
// rotation of the centre.
void MirelActionCtrl::orderOperateMoveParallel(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Finish) moveCtrl->resetMove();
    if (phase != Operate::Update) return;
    const Vector3 way = orderCtrl.cache->getOrderParamAsVector3(K::Position);
    const engine::Transform* centre = unitBase_->centerNode ? unitBase_->centerNode.get() : unitBase_->transform();
    if (const TargetBase* target = lockCtrl_->getLockTarget()) {
        if (mainCtrl->checkFreeze()) return;
        const Vector3 ahead = target->transform()->position() - centre->position();
        moveCtrl->requestMove(Quaternion::look(ahead) * way.normalized(), way.length());
    } else {
        moveCtrl->requestMove(centre->rotation() * way.normalized(), way.length());
    }
}

void MirelActionCtrl::orderOperateTurnTarget(Operate phase, OrderController&) {
    if (phase == Operate::Finish) moveCtrl->resetMove();
    if (phase != Operate::Update) return;
    Vector3 point;
    const auto& enemies = UnitManager::Instance()->getEnemyList();
    // A locked target goes before the enemy list, of which just the first entry is tried, however
    // far away it is.
    if (const TargetBase* target = lockCtrl_->getLockTarget())
        point = target->transform()->position();
    else if (!enemies.empty() && enemies.front())
        point = enemies.front()->transform()->position();
    moveCtrl->quickTurn((point - unitBase_->transform()->position()).normalized());
}

// True once on Invoke, then on Update whenever another full interval has passed. With 0.5 seconds,
// an elapsed time of 1.2 gives 2 repeats: if the count was 1 it becomes 2 and the answer is true,
// and at 1.3 it is false. Intervals skipped by a long frame give one repeat together. An interval
// of 0 or less leaves only the start.
bool MirelActionCtrl::isDue(Operate phase, OrderController& orderCtrl) const {
    if (phase == Operate::Invoke) orderCtrl.count = 0;
    if (phase != Operate::Update) return phase == Operate::Invoke;
    const float repeat = orderCtrl.cache->getOrderParamAsFloat(K::RepeatSeconds);
    const int repeats = repeat > 0 ? int(std::floor(elapsed(orderCtrl) / repeat)) : 0;
    return std::exchange(orderCtrl.count, std::max(orderCtrl.count, repeats)) < repeats;
}

void MirelActionCtrl::orderOperateShoot(Operate phase, OrderController& orderCtrl) {
    if (isDue(phase, orderCtrl))
        actionCtrl->shot(ShotCommandType(orderCtrl.cache->getOrderParamAsInt(K::CommandIndex)), false, false);
}

Vector3 MirelActionCtrl::getAttackCommandDirection(int code) {
    static constexpr Vector3 directions[] = {{}, {0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};
    // The cast turns a negative code into a huge number, so one comparison covers both ends: -1
    // and 5 both miss the table.
    return size_t(code) < std::size(directions) ? directions[code] : Vector3();
}

void MirelActionCtrl::orderOperateAttack(Operate phase, OrderController& orderCtrl) {
    if (!isDue(phase, orderCtrl)) return;
    const int code = orderCtrl.cache->getOrderParamAsInt(K::CommandIndex);
    code == 0 ? actionCtrl->attack(false) : actionCtrl->attack(getAttackCommandDirection(code), false);
}

void MirelActionCtrl::orderOperateCharge(Operate phase, OrderController&) {
    if (phase == Operate::Invoke) chargeCtrl->chargeStart();
    // The order of the two conditions matters: the charge is released only on Finish, and the shot
    // follows only if the release reports success.
    if (phase == Operate::Finish && chargeCtrl->chargeRelease())
        actionCtrl->shot(ShotCommandType::Charge, false, false);
}

void MirelActionCtrl::orderOperateSkill(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Invoke)
        skillCtrl->executeActiveSkill(BattleUI::SkillType(orderCtrl.cache->getOrderParamAsInt(K::CommandIndex)), 0);
    // The special skill is looked up during Update only. In the other phases the pointer stays
    // null and no tap is made.
    UnitSpSkillCtrl* special = phase == Operate::Update ? skillCtrl->getSpSkillCtrl() : nullptr;
    if (special && special->isNiceShotTiming()) special->fireNiceShotTap();
}

void MirelActionCtrl::orderOperateAction(Operate phase, OrderController&) {
    if (phase == Operate::Invoke) SetAction(nullptr);
}

void MirelActionCtrl::orderOperateAnySignal(Operate phase, OrderController& orderCtrl) {
    const auto signal = orderCtrl.cache->getOrderParamAsEnum<UnitActionAnySignalType>(K::AnySignalType);
    if (phase == Operate::Invoke && signal == UnitActionAnySignalType::SkillCtrlExecuteSpAltShotFinish)
        skillCtrl->executeSpAltShotFinish();
}
