// Orders that choose what an enemy looks at, goes to and aims at.
#include "battle/Battle.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

using K = UnitActionOrderParamKey;

// Look and Move change one target each and Both changes the two; with another type neither moves.
// The Target orders below all hand their position in here, so TargetType means the same for each
// of them.
void EnemyActionCtrl::setTargetPosition(const OrderController& orderCtrl, Vector3 position) {
    const auto type = orderCtrl.cache->getOrderParamAsEnum<UnitActionTargetType>(K::TargetType);
    if (type == UnitActionTargetType::Both || type == UnitActionTargetType::Look) lookTarget_ = position;
    if (type == UnitActionTargetType::Both || type == UnitActionTargetType::Move) moveTarget_ = position;
}

// Those that all players see alike obey the host alone.
bool EnemyActionCtrl::hasLockCtrlChangePermission() const {
    // With no battle, offline or on the host the lock may be changed. On another player's machine
    // only an enemy known not to be synchronised may do so; one without params is refused as well.
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->IsOnlineMode() || battle->IsHost()) return true;
    const EnemyParams* params = enemyBase_->enemyParams();
    return params && !params->isSynchroBoss() && !params->isSynchroZako();
}

void EnemyActionCtrl::orderOperateLockOnSet(Operate phase, OrderController& orderCtrl) {
    if (phase == Operate::Update && orderCtrl.f <= 0) return; // once is enough
    if (!isDue(phase, orderCtrl, orderCtrl.cache->getOrderParamAsFloat(K::RepeatSeconds))) return;
    if (!lockCtrl_ || !hasLockCtrlChangePermission()) return;
    const std::string& name = orderCtrl.cache->text(K::LockonInterestName);
    // An empty name leaves the interest as it is, but the reset below still runs.
    if (!name.empty())
        lockCtrl_->LockonInterest(UnitManager::Instance()->InterestService()->getOrDefaultWithError(name));
    lockCtrl_->reset();
}

void EnemyActionCtrl::orderOperateLockOnPropagation(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke || !lockCtrl_) return;
    // The id is fetched once before the units are visited, so all of them get the same target even
    // if one of the calls changes this enemy's own lock.
    const std::string id = lockCtrl_->getLockTargetId();
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        if (unit.LockCtrl()) unit.LockCtrl()->setLockTarget(id, true);
    });
}

void EnemyActionCtrl::orderOperateTargetAuto(Operate phase, OrderController& orderCtrl) {
    if (!isDue(phase, orderCtrl, orderCtrl.cache->getOrderParamAsFloat(K::RepeatSeconds))) return;
    // Only the Invoke can drop the lock; repeats just follow it. The reset stands before
    // LastTargetPosition() is read. Without permission the lock stays and its position is used all
    // the same.
    const bool isNew = phase == Operate::Invoke && orderCtrl.cache->getOrderParamAsBool(K::UpdateFlag);
    if (isNew && lockCtrl_ && hasLockCtrlChangePermission()) lockCtrl_->reset();
    setTargetPosition(orderCtrl, enemyBase_->LastTargetPosition());
}

// Neither the phase nor RepeatSeconds counts here: each call writes the spawn position again.
void EnemyActionCtrl::orderOperateTargetSpawn(Operate, OrderController& orderCtrl) {
    setTargetPosition(orderCtrl, enemyBase_->SpawnPosition());
}

void EnemyActionCtrl::orderOperateTargetOwner(Operate phase, OrderController& orderCtrl) {
    if (!isDue(phase, orderCtrl, orderCtrl.cache->getOrderParamAsFloat(K::RepeatSeconds))) return;
    // Without an owner the spawn position is used, so a due order still sets a target.
    const UnitBase* owner = enemyBase_->GetOwnerUnit();
    setTargetPosition(orderCtrl, owner ? owner->transform()->position() : enemyBase_->SpawnPosition());
}

void EnemyActionCtrl::orderOperateTargetParent(Operate phase, OrderController& orderCtrl) {
    if (!isDue(phase, orderCtrl, orderCtrl.cache->getOrderParamAsFloat(K::RepeatSeconds))) return;
    // What is followed is the ship link set by SetShipUnit, not parentUnit_. The spawn position
    // again stands in when there is none.
    const UnitBase* ship = enemyBase_->ShipUnit();
    setTargetPosition(orderCtrl, ship ? ship->transform()->position() : enemyBase_->SpawnPosition());
}

void EnemyActionCtrl::orderOperateTargetManual(Operate phase, OrderController& orderCtrl) {
    // The point is fixed, so it is written once. Later phases leave the targets alone, and another
    // order may replace them while this one is still running.
    if (phase == Operate::Invoke) setTargetPosition(orderCtrl, orderCtrl.cache->getOrderParamAsVector3(K::Position));
}
