// Orders that protect an enemy, heal it, and call others.
#include "battle/areas/FormCtrl.h"
#include "battle/areas/WaveGroup.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/LockTargetYAdjustType.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include <cmath>

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using K = UnitActionOrderParamKey;

// Enable and Disable decide alone; with another value only a boss shows the effect.
bool EnemyActionCtrl::isNeedInvincibleEffect(UnitActionInvincibleEffectType type, bool isBoss) {
    return type == UnitActionInvincibleEffectType::Enable ||
           (type != UnitActionInvincibleEffectType::Disable && isBoss);
}

// Damage and effect are separate. An enemy that is no boss, with a type that is neither Enable nor
// Disable, stops taking bullet damage but passes 0 for the effect. A unit without enemy parameters
// still has its damage switched before the early return.
void EnemyActionCtrl::setInvincible(const OrderController& orderCtrl, bool isInvincible) {
    const auto type = orderCtrl.cache->getOrderParamAsEnum<UnitActionInvincibleEffectType>(K::InvincibleEffectType);
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        unit.EnableBulletDamage(!isInvincible);
        EnemyBase* enemy = unit.EnemyBase();
        if (!enemy || !enemy->enemyParams()) return;
        enemy->SetInvincible(0.5f,
                             isInvincible && isNeedInvincibleEffect(type, enemy->enemyParams()->isBoss()) ? 1 : 0);
    });
}

void EnemyActionCtrl::orderOperateInvinsible(Operate phase, OrderController& orderCtrl) {
    // Invoke protects and Finish lifts the protection again, so it lasts as long as the order.
    if (phase != Operate::Update) setInvincible(orderCtrl, phase == Operate::Invoke);
}

void EnemyActionCtrl::orderOperateToggleInvinsible(Operate phase, OrderController& orderCtrl) {
    // Both ends of the order apply the same flag, so the state stays after Finish until another
    // order changes it.
    if (phase != Operate::Update) setInvincible(orderCtrl, orderCtrl.cache->getOrderParamAsBool(K::EnableFlag));
}

void EnemyActionCtrl::orderOperateSetLockYAdjustNeed(Operate phase, OrderController& orderCtrl) {
    if (phase != Operate::Invoke) return;
    // Converted once before the callback, so that all targets of all units get the same type.
    const auto type = LockTargetYAdjustTypeHelper::convert(
        orderCtrl.cache->getOrderParamAsEnum<LockTargetYAdjustType>(K::LockYAdjustType),
        orderCtrl.cache->getOrderParamAsBool(K::EnableFlag));
    orderUnitCallback(orderCtrl, [&](UnitBase& unit) {
        for (TargetBase* target : unit.getTargetBase())
            if (target) target->yAdjustType = type;
    });
}

// There is no phase check, so both values are written again on each call. The flag goes to
// EnableDead as it is: true enables death, false disables it.
void EnemyActionCtrl::orderOperateUnbreakable(Operate, OrderController& orderCtrl) {
    unitBase_->EnableDead(orderCtrl.cache->getOrderParamAsBool(K::EnableFlag));
    enemyBase_->deadActionIndex = orderCtrl.cache->getOrderParamAsInt(K::ActionIndex);
}

void EnemyActionCtrl::orderOperateRecover(Operate phase, OrderController& orderCtrl) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    // A unit that is dead or has no points left is not brought back by this order.
    if (phase != Operate::Invoke || !unitBase_->isAlive || unitBase_->getHitPoint() <= 0) return;
    float points = cache.getOrderParamAsFloat(K::HitPoint);
    // The ratio has to be applied before the present points are added, or those would be
    // multiplied too. With a HitPoint of 0.25, a maximum of 1000 and 400 points left, both flags
    // give 650. Without AdditiveFlag the result is 250, so the order can also lower the points.
    if (cache.getOrderParamAsBool(K::RatioFlag)) points *= unitBase_->getMaxHitPoint();
    if (cache.getOrderParamAsBool(K::AdditiveFlag)) points += unitBase_->getHitPoint();
    unitBase_->setHitPoint(points); // also beyond the maximum
}

void EnemyActionCtrl::orderOperateRecoverStatus(Operate phase, OrderController& orderCtrl) {
    UnitBadStatusCtrl* status = unitBase_->BadStatusCtrl();
    if (phase != Operate::Invoke || !unitBase_->isAlive || !status) return;
    const std::string& name = orderCtrl.cache->text(K::StatusName);
    // A name resets only that status; an empty one goes to the general reset.
    name.empty() ? status->reset() : status->resetBadStatus(name);
}

// --- helpers

void EnemyActionCtrl::orderOperateSpawn(Operate phase, OrderController& orderCtrl) {
    const std::string& node = orderCtrl.cache->text(K::NodeName);
    ActionTransformInfo* place = node.empty() ? getTransformInfo(false) : getNodeTransformInfo(node, false);
    const int index = orderCtrl.cache->getOrderParamAsInt(K::ChildIndex);
    // Both helpers index childIds without a check of their own, so they rely on this one.
    if (!place || !place->Transform() || index < 0 || index >= int(enemyBase_->enemyParams()->childIds.size())) return;
    // Without a form, enemies come one by one, and spawnSingle must run in each phase to serve its
    // delays. A form is called as a whole, once, on Invoke.
    if (orderCtrl.cache->text(K::FormName).empty())
        spawnSingle(orderCtrl, *place);
    else if (phase == Operate::Invoke && enemyBase_->isEnableSpawn())
        spawnGroup(orderCtrl, *place);
}

// Calls the enemies that are due by now. orderCtrl.count keeps how many have been handled, so
// repeated calls continue where the last one stopped.
void EnemyActionCtrl::spawnSingle(OrderController& orderCtrl, ActionTransformInfo& place) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    const int all = cache.getOrderParamAsInt(K::SpawnCount);
    // The fan is shared out between its two edges: 60 degrees for three enemies give a step of 30
    // and turns of 30, 0 and -30. The test for more than one avoids a division by zero.
    const float delay = cache.getOrderParamAsFloat(K::DelaySeconds), fan = cache.getOrderParamAsFloat(K::SpawnAngle),
                step = all > 1 ? fan / float(all - 1) : fan;
    // The first enemy is due at once. With a delay of 0.5 and four enemies, 1.2 seconds give
    // floor(2.4) + 1 = 3. Without a delay all are due on the first call.
    const int due = delay > 0 ? std::min(all, int(std::floor(elapsed(orderCtrl) / delay)) + 1) : all;
    const bool isChain = cache.getOrderParamAsBool(K::CrueChainFlag);
    for (; orderCtrl.count < due; ++orderCtrl.count) {
        // The loop still counts this one, so an enemy that may not come now is dropped, not
        // postponed.
        if (!enemyBase_->isEnableSpawn()) continue;
        const Vector3 turn{0, fan * 0.5f - step * float(orderCtrl.count), 0};
        Quaternion rotation = Quaternion::euler(cache.getOrderParamAsVector3(K::Angles) + turn);
        // With SubjectiveFlag the angles are relative to the place, otherwise to the world.
        if (cache.getOrderParamAsBool(K::SubjectiveFlag)) rotation = place.Rotation() * rotation;

        GenerateEnemyInfo info;
        info.ownerUnit = unitBase_;
        info.formCtrl = enemyBase_->formCtrl();
        info.enemyId = enemyBase_->enemyParams()->childIds[size_t(cache.getOrderParamAsInt(K::ChildIndex))];
        info.level = unitBase_->getLevel();
        info.round = unitBase_->getRound();
        // The offset is turned by the same rotation, so the fan spreads the positions as well as
        // the headings.
        info.position = place.Position() + rotation * cache.getOrderParamAsVector3(K::Position);
        info.groupId = enemyBase_->groupId;
        info.actions = {-1, cache.getOrderParamAsInt(K::LeaveActionIndex), cache.getOrderParamAsInt(K::ActionIndex),
                        -1};
        info.playSpawnFade = cache.getOrderParamAsBool(K::PlayEffectFlag);
        info.playSpawnFadeSeconds = cache.getOrderParamAsFloat(K::PlayEffectSeconds);
        // The index is read before the count goes up, and the count goes up with the request, not
        // with the arrival, so several requests in one loop are all counted.
        info.index = enemyBase_->spawnIndex();
        ++enemyBase_->spawnedCount;
        // It comes some frames later, when the one who called it may be gone.
        UnitManager::Instance()->generateEnemy(
            info, [caller = enemyBase_, index = info.index, rotation, isChain](UnitBase* unit) {
                // Uses only captured values, as the order and its cache may have changed by now.
                // The type and the form are set even when the caller is gone; the rest needs the
                // caller.
                EnemyBase* enemy = unit ? unit->EnemyBase() : nullptr;
                if (!enemy) return;
                if (!enemy->GetOwnerUnit()) enemy->generateType = EnemyGenerateType::Summon;
                if (enemy->formCtrl()) enemy->formCtrl()->add(unit, false);
                if (!caller) return;
                UnitBase* ship = caller->UnitBase();
                // In a chain the newest child of the caller becomes the ship, if it is still
                // alive. With no child, or a dead one, the caller itself is used.
                if (isChain && !caller->childUnits.empty())
                    if (UnitBase* last = caller->childUnits.back(); last && last->isAlive) ship = last;
                enemy->inGroupIndex = index;
                enemy->SetShipUnit(ship);
                // The info carries no rotation, so it is set here once the enemy exists.
                enemy->transform()->setRotation(rotation);
                if (EnemyBase::debugEvent_g) EnemyBase::debugEvent_g(*caller, "summon", unit->objId.Id());
            });
    }
}

// Hands over a whole form in one request. The delay and the form id go along in the info, so there
// is no loop and no use of orderCtrl.count.
void EnemyActionCtrl::spawnGroup(const OrderController& orderCtrl, ActionTransformInfo& place) {
    const UnitActionOrderParamCache& cache = *orderCtrl.cache;
    GenerateGroupInfo info;
    info.parent = enemyBase_->object();
    info.enemyId = enemyBase_->enemyParams()->childIds[size_t(cache.getOrderParamAsInt(K::ChildIndex))];
    info.level = unitBase_->getLevel();
    info.round = unitBase_->getRound();
    info.angles = cache.getOrderParamAsVector3(K::Angles);
    // Only the turned offset, without the position of the place; the parent and the name of the
    // attach node are passed beside it.
    info.position = place.Rotation() * cache.getOrderParamAsVector3(K::Position);
    info.formAttachNode = cache.text(K::NodeName);
    info.formId = cache.text(K::FormName);
    info.groupId = enemyBase_->groupId;
    info.index1st = enemyBase_->spawnIndex();
    info.delay = cache.getOrderParamAsFloat(K::DelaySeconds);
    info.actions = {-1, cache.getOrderParamAsInt(K::LeaveActionIndex), cache.getOrderParamAsInt(K::ActionIndex), -1};
    info.exclusions = unitBase_->exclusions;
    info.legionId = unitBase_->legionId;
    info.playSpawnFade = cache.getOrderParamAsBool(K::PlayEffectFlag);
    info.playSpawnFadeSeconds = cache.getOrderParamAsFloat(K::PlayEffectSeconds);
    UnitManager::Instance()->generateGroup(info, [caller = enemyBase_](const std::shared_ptr<WaveGroup>& group) {
        if (!caller || !group) return;
        // The size of the group is known only now, so the count rises on arrival and not with the
        // request as in spawnSingle.
        caller->spawnedCount += group->UnitCount();
        // The caller is left out so that it cannot become its own ship.
        for (UnitBase* unit : group->UnitArray())
            if (UnitActionUtility::isValid(unit) && unit != caller->UnitBase() && unit->EnemyBase())
                unit->EnemyBase()->SetShipUnit(caller->UnitBase());
    });
}
