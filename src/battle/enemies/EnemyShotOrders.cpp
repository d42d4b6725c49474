// Orders that shoot and strike. They only register a shot; it leaves at the end of the enemy's update.
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include <cmath>

using K = UnitActionOrderParamKey;

// A bad status has stopped the order: it stays silent, unless it runs for more than so many repeats.
static constexpr int Silenced = 99;

// 1.3 seconds at a repeat of 0.5 give floor(2.6) = 2. A repeat of 0 or less gives 0, so that after
// Invoke no Update gets past a count of 0 and the order fires once.
static int repeatsIn(float seconds, float repeat) { return repeat > 0 ? int(std::floor(seconds / repeat)) : 0; }

void EnemyActionCtrl::orderOperateShoot(Operate phase, OrderController& orderCtrl) {
    // In edit mode no shot is registered; editShot only remembers that there would have been one.
    if (editMode_) {
        editShot |= phase == Operate::Invoke;
        return;
    }
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    // Only types that can stagger are silenced here, whereas orderOperateAttack silences any type.
    if (enemyBase_->enemyParams()->isEnableStagger() && unitBase_->isActionRestrict()) {
        orderCtrl.count = Silenced;
        return;
    }
    if (phase == Operate::Finish) return;
    const int repeats = repeatsIn(elapsed(orderCtrl), cache.getOrderParamAsFloat(K::RepeatSeconds));
    if (phase == Operate::Update && repeats <= orderCtrl.count) return;
    // The count jumps to the repeats that are due instead of going up by one, so a long frame that
    // spans three of them brings one shot, not three.
    orderCtrl.count = phase == Operate::Invoke ? 0 : repeats;

    // The count is already stored, so a shot dropped here isn't made up for when the enemy comes
    // into sight; the next one waits for the next repeat. Without InSightFlag the warning is shown
    // and the shot still goes off.
    if (!isInSight()) {
        if (BattleUI::BattleUICtrl* ui = BattleUI::BattleUICtrl::Instance())
            ui->playDanger(unitBase_->transform()->position());
        if (cache.getOrderParamAsBool(K::InSightFlag)) return;
    }
    EnemyBase::ShotEventParams shot;
    shot.sender = unitBase_;
    shot.lockOnOwnerType = cache.getOrderParamAsEnum<UnitActionLockOnOwnerType>(K::LockOnOwnerType);
    shot.shotIdx = cache.getOrderParamAsInt(K::CommandIndex); // content has the two the other way round
    shot.commandIdx = cache.getOrderParamAsInt(K::ShotIndex);
    shot.limitAngle = cache.getOrderParamAsFloat(K::LimitAngle);
    shot.deviation = cache.getOrderParamAsBool(K::DeviationFlag);
    shot.undeletable = cache.getOrderParamAsBool(K::UndeletableBulletFlag);
    // Other units may register the shot, but its sender remains the unit that has the order.
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        if (unit.EnemyBase()) unit.EnemyBase()->RegisterShotEvent(shot);
    });
}

void EnemyActionCtrl::orderOperateAttack(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    if (unitBase_->isActionRestrict()) {
        orderCtrl.count = Silenced;
        return;
    }
    const int repeats = repeatsIn(elapsed(orderCtrl), cache.getOrderParamAsFloat(K::RepeatSeconds));
    if (phase == Operate::Finish || (phase == Operate::Update && repeats <= orderCtrl.count)) return;
    orderCtrl.count = phase == Operate::Invoke ? 0 : repeats;
    // Unlike a shot, an attack out of sight gives no warning.
    if (cache.getOrderParamAsBool(K::InSightFlag) && !isInSight()) return;
    EnemyBase::ShotEventParams attack;
    // Makes applyShotEventParams pass on the position, rotation and scale set below, which it
    // leaves out for shots.
    attack.isShot = false;
    attack.sender = unitBase_;
    attack.shotIdx = cache.getOrderParamAsInt(K::CommandIndex);
    attack.commandIdx = cache.getOrderParamAsInt(K::ShotIndex);
    attack.offsetPosition = cache.getOrderParamAsVector3(K::Position);
    attack.offsetRotation = engine::Quaternion::euler(cache.getOrderParamAsVector3(K::Angles));
    attack.effectScale = cache.getOrderParamAsFloat(K::IgnitionScale);
    enemyBase_->RegisterShotEvent(attack);
}
