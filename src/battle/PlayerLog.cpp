/*
 * Keeps count of what each player does in a stage, to answer questions during the battle and to
 * build the report for the server at its end. Some numbers belong to a player for the whole stage,
 * others to a player within one area; getPlayer() and getAreaLog() find the right record or make
 * it on first use. The area is the one that WaveManager names at the time of the call. toApiData()
 * then adds the areas up again, slot by slot.
 */
#include "battle/PlayerLog.h"
#include "base/Value.h"
#include "battle/ProgressManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "tables/battle/Enemy_Base_ParameterTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include <numeric>

using base::Value;

// --- who, and where

PlayerLog::Player& PlayerLog::getPlayer(int slot, bool isSupporter) {
    // Supporters share one record, whatever slot the caller names.
    if (isSupporter) slot = ProgressManager::DEFAULT_SUPPORTER_SLOT_ID;
    // The records stay sorted by slot, which the binary search needs. With slots 0 and 2 present,
    // asking for 1 puts a new one between them. Mere questions such as getAttackCount() make a
    // record too, and it then appears in the report with zeros.
    const auto place = std::ranges::lower_bound(players_, slot, {}, &Player::slot);
    if (place != players_.end() && place->slot == slot) return *place;
    Player& player = *players_.emplace(place);
    player.slot = slot;
    return player;
}

PlayerLog::AreaLog& PlayerLog::getAreaLog(int slot, bool isSupporter) {
    const int area = WaveManager::Instance() ? WaveManager::Instance()->NowArea() : 0;
    std::vector<AreaLog>& areas = getPlayer(slot, isSupporter).areas;
    // Finds the first area that isn't before the current one: either the record itself or the
    // place where a new one keeps the order. Without a WaveManager things are filed under area 0.
    const auto place = std::find_if(areas.begin(), areas.end(), [=](const AreaLog& log) { return log.area >= area; });
    if (place != areas.end() && place->area == area) return *place;
    AreaLog& log = *areas.emplace(place);
    log.area = area;
    return log;
}

// --- what happens

void PlayerLog::addTakeBadCondition(int slot, bool isSupporter, const std::string& type) {
    std::vector<std::string>& all = getAreaLog(slot, isSupporter).takeBadConditions;
    // Each condition is noted once per area. One suffered in two areas stands twice in the report,
    // as the areas' lists are joined without a comparison.
    if (std::find(all.begin(), all.end(), type) == all.end()) all.push_back(type);
}
void PlayerLog::addDamage(int slot, bool isSupporter, int damage) { getAreaLog(slot, isSupporter).damage += damage; }
void PlayerLog::addHitBullet(int slot, bool isSupporter) { ++getAreaLog(slot, isSupporter).hitBullet; }
void PlayerLog::addSpSkillCount(int slot, bool isSupporter) { ++getAreaLog(slot, isSupporter).spSkillCount; }
void PlayerLog::addAcSkillCount(int slot, bool isSupporter) { ++getAreaLog(slot, isSupporter).acSkillCount; }
void PlayerLog::addAcSkillEquipmentId(int slot, bool isSupporter, base::Hash equipmentIdHash) {
    // Kept for the whole stage and once per use, so the same equipment may appear several times. A
    // hash of 0 is skipped.
    if (equipmentIdHash.value) getPlayer(slot, isSupporter).useAcSkillEquipmentIds.push_back(equipmentIdHash);
}
void PlayerLog::setBreakBossPart(int slot, bool isSupporter, bool isBreak) {
    // The last call within an area wins. In the report a single area with true is enough.
    getAreaLog(slot, isSupporter).isBreakBossPart = isBreak;
}
void PlayerLog::setKillBossByAcSkill(int slot, bool isSupporter, bool isKilled) {
    getAreaLog(slot, isSupporter).isKillBossByAcSkill = isKilled;
}
void PlayerLog::setKillBossBySpSkill(int slot, bool isSupporter, bool isKilled) {
    getAreaLog(slot, isSupporter).isKillBossBySpSkill = isKilled;
}

void PlayerLog::addDefeatEnemy(UnitBase* unit, base::Hash enemyIdHash) {
    // A defeat that no unit claims goes to the current player.
    if (!unit && UnitManager::Instance()) unit = UnitManager::Instance()->getCurrentPlayer();
    if (!unit || unit->objId.Id().empty()) return;
    if (unit->objId.PlayerSlot() < 0) return; // an ember's shot can break a wreck
    Player& player = getPlayer(unit->objId.PlayerSlot(), unit->MainCtrl() && unit->MainCtrl()->Supporter);
    // The player's record has been made by now, so the slot appears in the report even if the
    // enemy has no id.
    if (!enemyIdHash.value) return;
    ++player.defeatEnemys[enemyIdHash];
    // The same defeat is counted twice for different ends: per player for the report, and over all
    // players for getEnemyDefeatCount(), which setClearTime() starts afresh.
    ++areaDefeatEnemy_[enemyIdHash];
}

void PlayerLog::addDeathCount(int slot, bool isSupporter) { ++getPlayer(slot, isSupporter).deathCount; }
// This and the setters below replace the value, unlike the add methods, so callers must pass the
// total so far and not a difference.
void PlayerLog::setRemainedHp(int slot, bool isSupporter, int value) {
    getPlayer(slot, isSupporter).remainedHp = value;
}
void PlayerLog::setAttackCount(int slot, bool isSupporter, int value) {
    getPlayer(slot, isSupporter).attackCount = value;
}
void PlayerLog::setAttackHitCount(int slot, bool isSupporter, int value) {
    getPlayer(slot, isSupporter).attackHitCount = value;
}
void PlayerLog::setDefeatCount(int slot, bool isSupporter, int value) {
    getPlayer(slot, isSupporter).defeatCount = value;
}
void PlayerLog::setScore(int slot, bool isSupporter, int value) { getPlayer(slot, isSupporter).score = value; }

void PlayerLog::setClearTime(int, float time) {
    // Fractions are cut off per area before anything is added up: 12.9 and 7.8 seconds give a
    // total of 19, not 20.
    areaClearTimes_.push_back(static_cast<int>(time));
    // The time marks the end of an area, so the defeats per area start again from nothing. Those
    // in the players' records stay.
    areaDefeatEnemy_ = {};
}

// --- what one asks during the battle

float PlayerLog::getTotalAreaClearTime() const {
    return static_cast<float>(std::accumulate(areaClearTimes_.begin(), areaClearTimes_.end(), 0));
}
int PlayerLog::getSlotTotalScore() const {
    return std::accumulate(players_.begin(), players_.end(), 0,
                           [](int sum, const Player& player) { return sum + player.score; });
}
int PlayerLog::getAttackCount(int slot, bool isSupporter) { return getPlayer(slot, isSupporter).attackCount; }
int PlayerLog::getAttackHitCount(int slot, bool isSupporter) { return getPlayer(slot, isSupporter).attackHitCount; }
int PlayerLog::getDefeatCount(int slot, bool isSupporter) { return getPlayer(slot, isSupporter).defeatCount; }
int PlayerLog::getEnemyDefeatCount(base::Hash enemyHashId) const {
    // Looks without adding an entry; an enemy not yet beaten in this area gives 0. After
    // setClearTime() earlier defeats no longer count here.
    const int* count = areaDefeatEnemy_.find(enemyHashId);
    return count ? *count : 0;
}
int PlayerLog::getHitBulletCount() const {
    int count = 0;
    for (const Player& player : players_)
        if (player.slot != ProgressManager::DEFAULT_SUPPORTER_SLOT_ID)
            for (const AreaLog& area : player.areas) count += area.hitBullet;
    return count;
}

// --- what the server hears

Value PlayerLog::toApiData() const {
    // The frame for most entries of the report: one pair of slot and value for each player, in the
    // order of the slots. The helpers below differ only in how they get the value from a player.
    const auto perSlot = [this](const auto& value) {
        std::vector<Value> list;
        for (const Player& player : players_)
            list.push_back(Value::map({{"slot", player.slot}, {"value", value(player)}}));
        return Value(std::move(list));
    };
    // Adds one counter over the player's areas. Damage of 30 in area 1 and 20 in area 2 is
    // reported as 50; a player without areas gets 0.
    const auto sum = [&](int AreaLog::* count) {
        return perSlot([=](const Player& player) {
            return std::accumulate(player.areas.begin(), player.areas.end(), 0,
                                   [=](int all, const AreaLog& area) { return all + area.*count; });
        });
    };
    const auto any = [&](bool AreaLog::* flag) {
        return perSlot([=](const Player& player) {
            return std::any_of(player.areas.begin(), player.areas.end(),
                               [=](const AreaLog& area) { return area.*flag; });
        });
    };
    const auto total = [&](int Player::* value) {
        return perSlot([=](const Player& player) { return player.*value; });
    };
    std::vector<Value> clearTimes(areaClearTimes_.begin(), areaClearTimes_.end());
    return Value::map({
        {"remained_hp", total(&Player::remainedHp)},
        {"stage_score", total(&Player::score)},
        {"area_clear_time", Value(std::move(clearTimes))},
        {"taken_damage", sum(&AreaLog::damage)},
        {"hit_number", sum(&AreaLog::hitBullet)},
        {"taken_bad_condition", perSlot([](const Player& player) {
             std::vector<Value> all;
             for (const AreaLog& area : player.areas)
                 for (const std::string& type : area.takeBadConditions) all.emplace_back(type);
             return Value(std::move(all));
         })},
        {"broke_part", any(&AreaLog::isBreakBossPart)},
        {"sp_skill_count", sum(&AreaLog::spSkillCount)},
        {"active_skill_count", sum(&AreaLog::acSkillCount)},
        {"attack_count", total(&Player::attackCount)},
        {"hit_count", total(&Player::attackHitCount)},
        {"defeat_count", total(&Player::defeatCount)},
        {"sp_skill_finish", any(&AreaLog::isKillBossBySpSkill)},
        {"active_skill_finish", any(&AreaLog::isKillBossByAcSkill)},
        {"defeat_enemy", toDefeatEnemy()},
        {"down_count", total(&Player::deathCount)},
        {"use_active_skill_from_gear", perSlot([](const Player& player) {
             const auto table = Singleton<Equipment_BaseTableAccessor>::Instance();
             std::vector<Value> all;
             for (base::Hash id : player.useAcSkillEquipmentIds) {
                 const auto key = table->getKeyFromHash(id);
                 // An id that the table doesn't know keeps its place as an empty value, so the
                 // list still has one entry per use.
                 all.push_back(key ? Value(*key) : Value());
             }
             return Value(std::move(all));
         })},
    });
}

// Enemies of a frontier with attributes of its own count as others.
static std::string nameInFrontier(const std::string& enemyId) {
    const auto table = Singleton<Enemy_Base_ParameterTableAccessor>::Instance();
    const auto params = UnitManager::Instance()->getEnemyParams(enemyId);
    if (!params || !table->containsKey(enemyId)) return enemyId;
    const auto others = table->getFrontierChangeEnemyIds(enemyId);
    // attribute2nd 5 takes the first of the other ids and 7 the third. Below 5, past the end of
    // the list or at an empty entry the enemy keeps its own name.
    const int place = params->attribute2nd - 5;
    if (place < 0 || place >= others.Count() || !others[place].value) return enemyId;
    return Singleton<EnemyparameterTableAccessor>::Instance()->getKeyFromHash(others[place]).value_or(enemyId);
}

Value PlayerLog::toDefeatEnemy() const {
    const auto table = Singleton<EnemyparameterTableAccessor>::Instance();
    base::OrderedMap<std::string, int> counts;
    for (const Player& player : players_)
        for (const auto& [id, count] : player.defeatEnemys)
            if (const auto name = table->getKeyFromHash(id)) counts[*name] += count;
    const auto* units = UnitManager::Instance();
    // Names are exchanged only if an attribute set is in force. This also proves that UnitManager
    // exists, which nameInFrontier() takes for granted.
    const bool isFrontier = units && units->BossAttributeSetID.value + units->EnemyAttributeSetID.value != 0;
    std::vector<Value> list;
    for (const auto& [name, count] : counts)
        list.push_back(Value::map({{"enemyId", isFrontier ? nameInFrontier(name) : name}, {"value", count}}));
    return Value(std::move(list));
}
