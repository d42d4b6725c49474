// Parts and crew of an enemy, and what becomes of a hit.
#include "battle/bullets/BulletBase.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyBody.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/hud/targets/Resist.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "engine/Transform.h"

using engine::Vector3;

// --- links

void EnemyBase::SetOwnerUnit(::UnitBase* unit) { ownerUnit_ = unit; }

// The unit is appended to the parent's children, so their order is the order of these calls. Child
// indices and the tree lists below depend on it. Null, or a parent that is no enemy, only sets the
// link.
void EnemyBase::SetParentUnit(::UnitBase* unit) {
    parentUnit_ = unit;
    if (unit && unit->EnemyBase()) unit->EnemyBase()->childUnits.push_back(unitBase_);
}

// Call SetParentUnit first if the unit has a parent: whether it has one is noted here, at the
// moment it joins the crew, and not updated later. Joining the same ship again adds nothing.
void EnemyBase::SetShipUnit(::UnitBase* unit) {
    shipUnit_ = unit;
    EnemyBase* ship = unit ? unit->EnemyBase() : nullptr;
    if (!ship || std::find(ship->crueUnits_.begin(), ship->crueUnits_.end(), unitBase_) != ship->crueUnits_.end())
        return;
    // Both lists grow together, since crueHasParent_ is read with the index of crueUnits_.
    ship->crueUnits_.push_back(unitBase_);
    ship->crueHasParent_.push_back(parentUnit_);
}

static bool isKind(const ::UnitBase* unit, const std::string& id) {
    return unit && unit->EnemyBase() && unit->EnemyBase()->enemyParams() && unit->EnemyBase()->GetEnemyId() == id;
}

::UnitBase* EnemyBase::getCrue(int index, const std::string& id, bool isLive) const {
    // Without an id or isLive the index counts places, empty ones included; otherwise it counts
    // only the units that match. With a crew of A, nothing, B, index 1 gives null, but with isLive
    // it gives B.
    if (id.empty() && !isLive) return index >= 0 && index < CrueCount() ? crueUnits_[size_t(index)].get() : nullptr;
    // The index falls only on a match, as it is tested last. A negative one never meets zero and
    // ends in null.
    for (::UnitBase* crue : crueUnits_)
        if (crue && (id.empty() || isKind(crue, id)) && index-- == 0) return crue;
    return nullptr;
}

::UnitBase* EnemyBase::getChild(int index, const std::string& id) const {
    // The same split as in getCrue: places without an id, matches with one.
    if (id.empty()) return GetChildUnit(index);
    for (::UnitBase* child : childUnits)
        if (isKind(child, id) && index-- == 0) return child;
    return nullptr;
}

::UnitBase* EnemyBase::GetChildUnit(int index) const {
    return index >= 0 && index < ChildCount() ? childUnits[size_t(index)].get() : nullptr;
}

int EnemyBase::CrueCountLives() const {
    // Counts the links that still lead to a unit. Hit points are not looked at.
    return int(std::count_if(crueUnits_.begin(), crueUnits_.end(), [](const ::UnitBase* crue) { return crue; }));
}

int EnemyBase::descendantCount() const {
    int count = 0;
    for (int each : descendantCounts_) count += each;
    return count;
}

int EnemyBase::treeSize() const {
    // Counts the enemy itself and its children all the way down. A child that is gone or is no
    // enemy counts as one, and the crew is left out, although eachTreeEntry lists crew members
    // without a parent.
    int size = 1;
    for (const ::UnitBase* child : childUnits) size += child && child->EnemyBase() ? child->EnemyBase()->treeSize() : 1;
    return size;
}

void EnemyBase::findRelatedEnemies(Units& outList, bool withSelf) const {
    findRelatedEnemies(unitBase_, outList, withSelf);
}

void EnemyBase::findRelatedEnemies(::UnitBase* unit, Units& outList, bool withSelf, int depth) {
    const EnemyBase* enemy = unit ? unit->EnemyBase() : nullptr;
    if (!enemy) return;
    // withSelf matters only for the unit asked about, as everything below it is called with true.
    // A unit stands before its children, and they before its crew, behind whatever outList held
    // already.
    if (withSelf) outList.push_back(unit);
    for (::UnitBase* child : enemy->childUnits) findRelatedEnemies(child, outList, true, depth + 1);
    for (::UnitBase* crue : enemy->crueUnits_) findRelatedEnemies(crue, outList, true, depth + 1);
}

engine::Transform* EnemyBase::getNode(const std::string& nodeId) const {
    // The body is asked first, then the object's hierarchy is searched by name. An empty or
    // unknown name ends at the enemy's own transform, so callers need not handle a missing node.
    if (engine::Transform* node = enemyBody_ ? enemyBody_->getNode(nodeId) : nullptr) return node;
    const engine::Object* found = nodeId.empty() ? nullptr : object()->findDeep(nodeId);
    return found ? found->transform() : transform();
}

TargetBase* EnemyBase::LastTarget() const {
    return unitBase_ && unitBase_->LockCtrl() ? unitBase_->LockCtrl()->getLockTarget() : nullptr;
}
Vector3 EnemyBase::LastTargetPosition() const {
    return unitBase_ && unitBase_->LockCtrl() ? unitBase_->LockCtrl()->getLastTargetPosition() : Vector3();
}

// --- the tree as a list of numbers

template <class F>
void EnemyBase::eachTreeEntry(F&& entry) const {
    // This order is the format of the number lists: the unit, its children depth first, then crew
    // without a parent. The four methods below match numbers to units by position alone, so a
    // change here must suit both those who write and those who read.
    entry(unitBase_.get());
    for (size_t i = 0; i < childUnits.size(); ++i) {
        const ::UnitBase* child = childUnits[i];
        if (UnitActionUtility::isValid(child) && child->EnemyBase())
            child->EnemyBase()->eachTreeEntry(entry);
        else
            for (int n = i < descendantCounts_.size() ? descendantCounts_[i] : 1; n > 0; --n) entry(nullptr);
    }
    // Crew with a parent is skipped, as it belongs to its parent's children. The others fill one
    // place each, empty or not, and their own children are not walked.
    for (size_t i = 0; i < crueUnits_.size(); ++i)
        if (!crueHasParent_[i]) entry(UnitActionUtility::isValid(crueUnits_[i]) ? crueUnits_[i].get() : nullptr);
}

void EnemyBase::GetHitPoints(std::vector<float>& result, bool resultAdd) const {
    if (!resultAdd) result.clear();
    // An empty place is written as 0 to keep the positions.
    eachTreeEntry([&](const ::UnitBase* unit) { result.push_back(unit ? unit->getHitPoint() : 0); });
}

void EnemyBase::GetAccumulatedDamages(std::vector<float>& result, bool resultAdd) {
    if (!resultAdd) result.clear();
    eachTreeEntry([&](::UnitBase* unit) {
        result.push_back(unit ? unit->AccumulatedDamage() : 0);
        // Reading takes the damage away, so each amount is reported once and a second call finds
        // only what came in since.
        if (unit) unit->AccumulatedDamage(0);
    });
}

// Starts at index and returns the place behind the last number used, so several trees can be read
// from one list in turn.
int EnemyBase::SetHitPoints(std::span<const float> hitPoints, int index) {
    eachTreeEntry([&](::UnitBase* unit) {
        // A list that ends early leaves the remaining units as they are.
        if (index >= int(hitPoints.size())) return;
        const float points = hitPoints[size_t(index++)];
        // This must follow the step of the index: an empty place uses up its number too.
        if (!unit) return;
        // Zero or less is not set as hit points but asks for the enemy's destruction, and only
        // where the unit may die.
        if (points > 0)
            unit->setHitPoint(points);
        else if (unit->EnableDead() && unit->EnemyBase())
            unit->EnemyBase()->RequestDestroy(DestroyMode::Normal, false, nullptr);
    });
    return index;
}

int EnemyBase::AddDamages(std::span<const float> damages, int index) {
    eachTreeEntry([&](::UnitBase* unit) {
        if (index >= int(damages.size())) return;
        // The index moves on before the unit is tested, so empty places use up their number here
        // as well.
        if (const float damage = damages[size_t(index++)]; unit && damage > 0)
            unit->addDamage({.damage = damage, .isShowInfo = false});
    });
    return index;
}

// --- a hit

void EnemyBase::bindHits() {
    // These callbacks hold a bare this, so the unit may call them only as long as this EnemyBase
    // exists.
    unitBase_->calcDamage = [this](BulletBase* bullet, const AdditionalInfo& info) {
        return unitBase_->getBattleParam()->calcDamage(bullet->getBulletAttackParams(),
                                                       bullet->calcDecayBulletDamageRatio(), info);
    };
    unitBase_->calcAvailability = [this](BulletBase* bullet) -> ::UnitBase::Availability {
        const UnitBattleParam* param = unitBase_->getBattleParam();
        // With no bullet or no battle params there is no ratio to work out; the early answer
        // carries attribute 255 instead.
        if (!bullet || !param) return {.attribute = 255};
        const float ratio = UnitBattleParam::calcAttackAvailability(
            &bullet->getBulletAttackParams(), &param->attrResistList, param->ShortWepResist, param->LongWepResist);
        return {BattleUI::Resist::getType(ratio), uint8_t(bullet->Attribute2nd()), ratio};
    };
    unitBase_->onDamageCallback = [this](BulletBase* bullet, const AdditionalInfo* info, Vector3, float damage) {
        OnDamage(bullet, info, damage);
    };
    unitBase_->onDeadCallback = [this](BulletBase* bullet, Vector3) { OnDead(bullet); };
}

void EnemyBase::setLastHit(BulletBase* bullet) {
    // Damage without a bullet keeps the last shooter on record, so what follows is still put down
    // to that unit.
    if (!bullet) return;
    perpetratorUnit_ = bullet->getOwnerUnit();
    LastHitAttackCause = bullet->ShotCause();
    IsLastHitContact = bullet->isContactAttack();
}

void EnemyBase::OnDamage(BulletBase* bullet, const AdditionalInfo* info, float damage) {
    const auto action = actionCtrl_; // what it does about the hit may end the enemy
    if (unitBase_->EnableBulletDamage()) {
        if (enemyParams_->isEnableDamageShake()) damageShakeCount_ = DamageShakeSeconds;
        if (bullet && info && unitBase_->BadStatusCtrl()) unitBase_->BadStatusCtrl()->onDamage(bullet, *info);
        if (damage > 0 && ambientCtrl_) ambientCtrl_->flash();
    } else {
        if (!invincibleActive_) { // a flash of light tells that nothing happened
            SetInvincible(0, 1);
            SetInvincible(1, 0);
        }
        if (action) action->checkOrders({ActionCtrlBase::Check::Defend, bullet});
    }
    // Reached by hits that did no damage as well: they are recorded and change the last hit too.
    if (bullet && logicCtrl_) unitBase_->addHitBullet(bullet);
    setLastHit(bullet);
    if (!enemyParams_) return;
    if (enemyParams_->isEnableStagger() && unitBase_->isActionRestrict())
        ForceRequestMotion(MotionCategoryType::NormalCommon, 91, 1);
    // The copy keeps the controller usable, while the member tells whether the enemy still has
    // one. If it was cleared on the way here, the Damage orders don't run.
    if (action && actionCtrl_) action->checkOrders({ActionCtrlBase::Check::Damage, bullet});
}

void EnemyBase::PerpetratorUnit(::UnitBase* unit) { perpetratorUnit_ = unit; }

::UnitBase* EnemyBase::PerpetratorRootUnit() const {
    // A hit by a funnel is put down to the unit that owns it, one step up and no further.
    const FunnelCtrl* funnel = perpetratorUnit_ ? perpetratorUnit_->FunnelCtrl() : nullptr;
    return funnel ? funnel->OwnerUnit() : perpetratorUnit_.get();
}
