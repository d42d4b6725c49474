#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "math/Xorshift.h"
#include <string>
#include <vector>

class UnitBase;

// Some kinds of enemies leave buffs behind: every so many defeats, or by draws that are made as the area begins. All
// players of a room draw the same.
class BuffDistributor {
public:
    struct SkillInfo {
        base::Hash psvId;
        bool isOverall = false; // reaches other units
        bool isOneTime = false;
        uint8_t syncTargetFlgs = 0;
    };
    struct DistributeData {
        bool IsInvalid() const { return Timing == 0 || (ActivateLimit >= 1 && activateCount >= ActivateLimit); }
        bool IsDefeatLot() const { return IncidenceNum >= 1 && Probability == 0; } // so many of DefeatNum win
        bool HasLots() const { return IsDefeatLot() || Probability != 0; }
        void preRandomLot(int count, PMath::Xorshift& random);
        bool checkElectedNumber(int count) const;

        std::vector<SkillInfo> skillInfos;
        std::vector<bool> lotList;
        bool isOverallBuff = false;
        int activateCount = 0, DefeatCheckNum = 0; // defeats at the last check
        int8_t Timing = 0;
        int DefeatNum = 0, IncidenceNum = 0, ActivateLimit = 0;
        float Probability = 0, AddTime = 0;
        std::string MessageId;
    };

    void makeBuffData(const base::OrderedMap<base::Hash, int>& enemies); // of an area, in the order they were met
    bool defeatEnemy(base::Hash enemyId, UnitBase* perpetrator);         // whether it left something
    void onDestroy() { buffDatas_.clear(); }
    static void loadBuffEffect(base::Hash buffId);
    const base::OrderedMap<base::Hash, DistributeData>& BuffDatas() const { return buffDatas_; }
    uint32_t RandomSeed() const { return randomObj_.Seed(); }

private:
    static uint32_t getRandomSeed();
    static SkillInfo analyzeSkill(base::Hash passiveSkillId);
    void executeBuff(const DistributeData& data, UnitBase* perpetrator);
    void showBuffMessage(const DistributeData& data, const UnitBase* perpetrator);

    PMath::Xorshift randomObj_;
    base::OrderedMap<base::Hash, DistributeData> buffDatas_; // by enemy
};
