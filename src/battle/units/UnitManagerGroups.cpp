// Enemies of one group or legion, and what other players tell of bosses.
#include "battle/Battle.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

using engine::Vector3;
using Units = UnitManager::Units;

// Picks enemies out of the unit lists by group, legion or id, has them destroyed, and applies
// reports about bosses. The group and legion queries share one filter, which empties the caller's
// list, skips null entries and units without an EnemyBase, and can demand living ones. Removing a
// group takes two steps: its id is noted first and acted on in a later call. The host reads a boss
// report differently from the other players.
static Units& collect(const Units& source, Units& outList, bool isAliveOnly, auto&& test) {
    outList.clear();
    for (const auto& unit : source)
        if (unit && unit->EnemyBase() && (unit->isAlive || !isAliveOnly) && test(*unit->EnemyBase()))
            outList.push_back(unit);
    return outList;
}

Units& UnitManager::getEnemyGroup(const std::string& groupId, Units& outList) const {
    return collect(enemyList_, outList, true, [&](EnemyBase& enemy) { return enemy.GetGroupId() == groupId; });
}
Units& UnitManager::getDeadOrAliveEnemyGroup(const std::string& groupId, Units& outList) const {
    return collect(deadOrAliveEnemyList_, outList, false,
                   [&](EnemyBase& enemy) { return enemy.GetGroupId() == groupId; });
}
Units& UnitManager::getEnemyLegion(int legionId, Units& outList) const {
    return collect(enemyList_, outList, true, [&](EnemyBase& enemy) { return enemy.GetLegionId() == legionId; });
}
Units UnitManager::getEnemyGroup(const std::string& groupId) const {
    Units list;
    return std::move(getEnemyGroup(groupId, list));
}
Units UnitManager::getDeadOrAliveEnemyGroup(const std::string& groupId) const {
    Units list;
    return std::move(getDeadOrAliveEnemyGroup(groupId, list));
}
Units UnitManager::getEnemyLegion(int legionId) const {
    Units list;
    return std::move(getEnemyLegion(legionId, list));
}

static UnitBase* findById(const Units& units, const std::string& objId) {
    for (const auto& unit : units)
        if (unit && unit->objId.Id() == objId) return unit;
    return nullptr;
}

void UnitManager::removeEnemy(const std::string& objId, EnemyDestroyMode mode) {
    UnitBase* unit = findById(enemyList_, objId);
    if (unit && unit->EnemyBase()) unit->EnemyBase()->RequestDestroy(mode, false, nullptr);
}

// Keeps only the id; removeRequestedGroup does the destroying. An empty id is ignored, as it would
// match enemies whose group id is empty.
void UnitManager::removeGroup(const std::string& groupId) {
    if (!groupId.empty()) removedGroup_ = groupId;
}

void UnitManager::removeRequestedGroup() {
    if (!removedGroup_) return;
    // The request is cleared before the enemies are told, so it is carried out once. The loop has
    // a list of its own, so it holds even if a destroy request changes the manager's lists.
    for (const auto& unit : getDeadOrAliveEnemyGroup(*std::exchange(removedGroup_, {})))
        if (unit && unit->EnemyBase()) unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Force, false, nullptr);
}

// Also enemies of other groups count.
bool UnitManager::checkExistEnemy() const {
    return std::ranges::none_of(enemyList_, [](const auto& unit) { return unit && unit->exclusions == 0; });
}

UnitBase* UnitManager::getEnemy(const ObjId& objId) const {
    for (const auto& unit : enemyList_)
        if (unit && unit->objId.IdHash() == objId.IdHash()) return unit;
    return nullptr;
}

void UnitManager::updateBossStatus(const BossStatus& status) {
    UnitBase* unit = findById(enemyList_, status.id);
    const Battle* battle = Battle::Instance();
    if (!unit || !battle) return;
    EnemyBase* enemy = unit->EnemyBase();
    if (battle->IsHost()) { // another player's hits
        // From a non-host, hitPoints is damage to add; from the host, it is the value to set. So
        // 30 goes to AddDamages here, but to SetHitPoints below.
        if (!status.fromHost && enemy) enemy->AddDamages(status.hitPoints, 0);
        return;
    }
    if (!status.fromHost) return;
    if (enemy) {
        enemy->SetHitPoints(status.hitPoints, 0);
        enemy->SetLogicActionSync(status.logicAction, status.logicIncrement);
        if (status.syncTransform) {
            const engine::Transform* now = unit->transform();
            // Passed on as the difference still to cover: a reported x of 10 with the boss at 8
            // gives 2.
            enemy->setSynchroTransform(status.position - now->position(),
                                       UnitActionUtility::clampAngles(status.rotation.euler() - now->angles()));
        }
    }
    if (!status.lockTarget.empty() && unit->LockCtrl()) unit->LockCtrl()->setLockTarget(status.lockTarget, true);
}
