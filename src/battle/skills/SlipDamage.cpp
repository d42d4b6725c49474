/*
 * Takes hit points from a unit at intervals while the ailment is active. setup keeps the ailment's
 * numbers; update counts its duration and the rest of the interval down, and when the interval has
 * run out it deals the damage, shows it and reports a death.
 */
#include "battle/skills/SlipDamage.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/targets/Resist.h"
#include "battle/units/UnitBattleParam.h"
#include "core/time/AppTime.h"
#include <cmath>

void SlipDamage::setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) {
    BadStatusBase::setup(unit, param, iconCtrl);
    damage_ = param.damage;
    damageRatio_ = param.damageRatio;
    interval_ = param.damageInterval;
    effectOffset_ = getEnemyCollisionRadius(unit);
}

float SlipDamage::calcDamage(const UnitBase* unit) const {
    const float share = damageRatio_ > 0 ? damageRatio_ * unit->getBattleParam()->maxHitPoint : 0;
    // A flat 10 with a ratio of 0.05 and 1010 maximum hit points gives 10 + 50.5, rounded up to
    // 61.
    return std::ceil(damage_ + share);
}

// A tick can kill, and that ends all ailments.
void SlipDamage::update(UnitBase* unit) {
    if (!isActive()) return;
    const float dt = Common::AppTime::DeltaTime();
    time_ -= dt;
    intervalRest_ -= dt;
    if (intervalRest_ > 0 || !unit->isAlive) return;
    // Starts again from the full interval and drops any overshoot, so a long frame deals one tick
    // at most: with an interval of 1 and a rest of -0.5, the next tick is still a whole second
    // away.
    intervalRest_ = interval_;
    const float damage = calcDamage(unit);
    const bool isDamaged = unit->basicAddDamage(damage);
    // For a unit in reserve the tick ends here, without a damage number, sound, effect or death;
    // at exactly 1 hit point the ailment is removed.
    if (unit->MainCtrl() && unit->MainCtrl()->Reserve) {
        if (unit->getHitPoint() == 1) remove(unit);
        return;
    }
    unit->showDamage(damage, nullptr, BattleUI::ResistType::Normal, {}, nullptr);
    if (isDamaged) {
        playSe(unit);
        playOneshotEffect(unit, effectOffset_);
    }
    onSlipDamageCurrentPlayer(unit);
    if (unit->getHitPoint() <= 0) unit->onDeadUnit(nullptr, unit->getCenter());
}

void SlipDamage::onSlipDamageCurrentPlayer(UnitBase* unit) {
    if (unit->AvatarCtrl()) unit->AvatarCtrl()->activeShake();
    VMediumCtrl* medium = WaveManager::Instance() ? WaveManager::Instance()->VMedium() : nullptr;
    if (medium && type_ == EROSION_TYPE) medium->setSmallDamage();
}
