#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <vector>

class UnitBase;
namespace base {
class Value;
}

// What each player has done and suffered, area by area. The server hears of it at the end. A supporter counts as
// slot 3.
class PlayerLog {
public:
    void addTakeBadCondition(int slot, bool isSupporter, const std::string& type);
    void addDamage(int slot, bool isSupporter, int damage);
    void addHitBullet(int slot, bool isSupporter);
    void addSpSkillCount(int slot, bool isSupporter);
    void addAcSkillCount(int slot, bool isSupporter);
    void addAcSkillEquipmentId(int slot, bool isSupporter, base::Hash equipmentIdHash);
    void setBreakBossPart(int slot, bool isSupporter, bool isBreak);
    void setKillBossByAcSkill(int slot, bool isSupporter, bool isKilled);
    void setKillBossBySpSkill(int slot, bool isSupporter, bool isKilled);
    void addDefeatEnemy(UnitBase* unit, base::Hash enemyIdHash); // no unit: the player
    void addDeathCount(int slot, bool isSupporter);
    void setRemainedHp(int slot, bool isSupporter, int value);
    void setAttackCount(int slot, bool isSupporter, int value);
    void setAttackHitCount(int slot, bool isSupporter, int value);
    void setDefeatCount(int slot, bool isSupporter, int value);
    void setScore(int slot, bool isSupporter, int value);
    void setClearTime(int areaNum, float time); // the area is over

    float getTotalAreaClearTime() const;
    int getSlotTotalScore() const;
    int getAttackCount(int slot, bool isSupporter);
    int getAttackHitCount(int slot, bool isSupporter);
    int getDefeatCount(int slot, bool isSupporter);
    int getEnemyDefeatCount(base::Hash enemyHashId) const; // in this area
    int getHitBulletCount() const;                         // without supporters

    base::Value toApiData() const;

private:
    struct AreaLog {
        int area = 0;
        int spSkillCount = 0, acSkillCount = 0, damage = 0, hitBullet = 0;
        std::vector<std::string> takeBadConditions;
        bool isKillBossBySpSkill = false, isKillBossByAcSkill = false, isBreakBossPart = false;
    };
    struct Player {
        int slot = 0;
        int remainedHp = 0, score = 0, attackCount = 0, attackHitCount = 0, defeatCount = 0, deathCount = 0;
        std::vector<base::Hash> useAcSkillEquipmentIds;
        base::OrderedMap<base::Hash, int> defeatEnemys;
        std::vector<AreaLog> areas; // by number
    };
    Player& getPlayer(int slot, bool isSupporter);
    AreaLog& getAreaLog(int slot, bool isSupporter);
    base::Value toDefeatEnemy() const;

    std::vector<Player> players_; // by slot
    std::vector<int> areaClearTimes_;
    base::OrderedMap<base::Hash, int> areaDefeatEnemy_;
};
