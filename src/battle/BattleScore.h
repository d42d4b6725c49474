#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "battle/BattleScoreReason.h"
#include <memory>
#include <optional>
#include <vector>

class BattleScoreInfo;
class UnitBase;

// The points of a battle: for each enemy that falls and each hit, times a factor that good play raises. An online
// battle has BattleScoreV2, unless that is switched off; then each device counts its own player here. What both count
// is told to this one alone, which hands it on.
class BattleScore {
public:
    static constexpr int CONTINUE_POINT = 1; // the last digit counts the continues

    static BattleScore* Instance() { return instance_g.get(); } // null outside of battles
    static BattleScore* initialize(int areaNum, int currentAreaNumber, int timeBonusScore);
    static void terminate();
    static void restart(int currentAreaNumber);

    // --- what happens

    void addPoint(UnitBase* perpetratorUnit, const std::string& enemyId, float aliveTime, bool isShortAttack);
    void addHitAttackPoint(UnitBase* bulletOwnerUnit, float damageRatio, float availabilityRatio);
    void onHitPlayerBullet(UnitBase* unit, float damageRatio);
    struct Hit {
        UnitBase *attacker, *target;
        float damageRatio, availability; // of the weapon
        float damage, hitPoint;          // the target's, before
    };
    void onHit(const Hit& hit);
    bool addBulletDestroyPoint(UnitBase* bulletOwnerUnit); // true: the bullet leaves skill points behind
    void onReceiveDamage(UnitBase* unit);
    void onFailToKillEnemy(UnitBase* unit);
    void onDestroyParentEnemy(UnitBase* unit);
    void onZeroStamina(UnitBase* unit);
    void onEnemyBoss(UnitBase* unit);
    void onDeadPlayerUnit(UnitBase* unit);
    void onContinue(UnitBase* unit);

    // --- the areas

    void setCurrentAreaNumber(int areaNumber);
    void addDefeatMaxScore(int smashScore, int num); // what the area's enemies are worth at most
    void setAreaMaxTime(float totalSecond, bool isClearSecond);
    void addAdditionalTime(float val);
    void aggregateAreaScore();
    void update() {}

    struct ScoreData {
        int point = 0;
        float magnification = 0;
    };
    class OutputAreaScoreData {
    public:
        int MaxPoint = 0, TotalPoint = 0;
        float MaxTime = 0;
    };
    std::optional<OutputAreaScoreData> getAreaTotalScore(int index, base::Hash idHash); // -1: this area; 0: the player

    // --- the end

    void calcTotalScore(bool isClear);
    void setMultiSyncDataResultAndLog(bool isClear);
    const BattleScoreInfo* ScoreInfo() const; // null before that
    int TotalScore() const;
    bool IsUseOnlineBattleScore() const;

    // By player slot. The first also takes what the others have done into the log.
    static base::OrderedMap<int, int> takeMemberResults(int own);
    static void logUnitsScore(const base::OrderedMap<int, int>& points);

    BattleScore();
    ~BattleScore();

private:
    struct AreaScoreData {
        int maxPoint = 0;
        float limit = 0;                                  // seconds; below 0: to be lasted out
        base::OrderedMap<base::Hash, ScoreData> acquired; // by unit
        float elapsedTime = 0;
        int previosAreaTotalPoint = 0;
    };

    void setup(int areaNum, int currentAreaNumber, int timeBonusScore);
    AreaScoreData* currentArea();
    ScoreData* scoreOf(const UnitBase* unit);
    bool isValidScoreUnit(const UnitBase* unit) const;
    void addMagnification(ScoreData& score, float add);
    void addReason(UnitBase* unit, BattleScoreReason reason, float argValue = 0);
    float valueOf(BattleScoreReason reason, float argValue) const;
    float calcFastBreakValue(float seconds) const;
    int pointsOf(const AreaScoreData& area) const;
    void refreshSmashScoreGui();

    static inline std::unique_ptr<BattleScore> instance_g;
    bool isOnline_ = false;
    int areaNum_ = 1, currentAreaNumber_ = 1;
    std::vector<AreaScoreData> areaScores_;
    std::unique_ptr<BattleScoreInfo> scoreInfo_;
    int continueCount_ = 0, deadCount_ = 0;
    float additionalTime_ = 0;

    // From the table of defines.
    int questTimeBonus_, unitHPBonus_;
    float unitHPBonusPenalty_, magnificationMin_, magnificationMax_, attackHitFactor_, attackHitLevelRate_;
    float reasonDefeat_, reasonMelleHit_, reasonErased_, reasonChained_, reasonEscape_, reasonHitDamage_;
    float reasonZeroStamina_, reasonHitBulletRatio_;
    struct {
        float max = 0, min = 0, stepSecond = 0, stepValue = 0;
    } fastBreak_;
};
