#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <memory>
#include <vector>

class BattleScoreInfo;
class UnitBase;
namespace UnitCtrl::Skill {
class PassiveSkill;
}

// The points of an online battle. Each device counts its own player: a share of the area's points for his share of the
// damage, and points for recovering the others.
class BattleScoreV2 {
public:
    static inline bool isDebugScore_g = true; // false: online battles count as all others do

    static BattleScoreV2* Instance() { return instance_g.get(); } // null outside of battles
    static BattleScoreV2* initialize(int areaNum, int currentAreaNumber);
    static void terminate() { instance_g.reset(); }
    static void restart(int currentAreaNumber);
    bool IsUseOfflineBattleScore() const { return !isOnline_ || !isDebugScore_g; } // then nothing here counts

    void addAttackPoint(UnitBase* targetUnit, UnitBase* bulletOwnerUnit, float damage, float prevEnemyHp);
    void addSupportPoint(UnitBase* ownerUnit, const UnitCtrl::Skill::PassiveSkill* pskill);
    void onContinue();
    void onDeadPlayerUnit(UnitBase* unit);

    void setCurrentAreaNumber(int areaNumber);
    void setTotalEnemyHitPoint(float total, int recommendedLv);
    void setAreaMaxTime(float totalSecond, bool isClearSecond);
    void addAdditionalTime(float val);
    static int getAreaScore();

    void calcTotalScore(bool isClear);
    void setMultiSyncDataResultAndLog(bool isClear);
    BattleScoreInfo* ScoreInfo() const { return scoreInfo_.get(); } // null before that

    // v times (1 - penalty) for each death, but at least 10.
    static int calcOnlineModeHPBonus(int deadCount, int base, float penalty);

    BattleScoreV2();
    ~BattleScoreV2();

private:
    struct UnitScoreData {
        int attackPoint = 0, SupportPoint = 0;
    };
    struct AreaScoreData {
        float QuestTime = 0;       // below 0: to be lasted out
        float AttackPointRate = 0; // for each hit point
        int ContinueCount = 0, PreviousPoint = 0;
        base::OrderedMap<base::Hash, UnitScoreData> UnitScores;
    };

    void setup(int areaNum, int currentAreaNumber);
    AreaScoreData* currentArea();
    base::Hash CurrentUnitIdHash();
    bool isValidScoreUnit(const UnitBase* unit) const;
    int getRealTimeScore();
    void refreshScoreGui();

    static inline std::unique_ptr<BattleScoreV2> instance_g;
    bool isOnline_ = false;
    base::Hash currentUnitIdHash_;
    int areaNum_ = 0, currentAreaNum_ = 0;
    std::vector<AreaScoreData> areaScoreData_;
    std::unique_ptr<BattleScoreInfo> scoreInfo_;
    int continueCount_ = 0, deadCount_ = 0;
    float additionalTime_ = 0;
    int TotalPointBase_, recommendedLvLimit_, questTimeBonus_, unitHPBonus_;
    float attackOccupancyRate_, supportFactor_, unitHPBonusPenalty_;
};
