#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <set>
#include <vector>

class AreaManager;

// When an area ends, and how. Its script sets the rules; the wave manager reports who falls and asks once a frame.
class AreaFinishCondition {
public:
    static constexpr std::string_view ENEMY_TARGET_ALL = "all";

    enum class GameOverState : uint8_t { None, PlayerAllDead, TimeOver, DefenseFailed };
    enum class RuleType : int { None, TargetDestroy, RandomBoss, AllDestroy, Survive, Customized };

    explicit AreaFinishCondition(const AreaManager* areaManager) : limitTime_(areaManager), areaMng_(areaManager) {}
    AreaFinishCondition(const AreaFinishCondition&) = delete;

    // --- the rules, to be read

    class OutputLimitTime {
    public:
        explicit OutputLimitTime(const AreaManager* areaManager) : areaMng_(areaManager) {}
        bool IsValid() const { return second_ > -1; }
        float Second() const { return second_; }
        float ContinueTime() const { return continueTime_; } // when a continue began it anew
        float AdditionalTime() const { return additionalTime_; }
        float RawElapsedTime() const; // of the area, in action
        float ElapsedTime() const { return RawElapsedTime() - additionalTime_ - continueTime_; }
        float RemainingTime() const { return second_ - ElapsedTime(); } // below 0 once it is over

    private:
        friend class AreaFinishCondition;
        const AreaManager* areaMng_;
        float second_ = -1, continueTime_ = 0, additionalTime_ = 0;
        bool clearOnCompleated_ = false, isFinished_ = false;
    };
    class OutputDestroyTarget {
    public:
        bool IsValid() const { return num_ >= 1 && !target_.empty(); }
        const std::string& Target() const { return target_; } // an enemy's id, or "all"
        int Num() const { return num_; }
        int Count() const { return count_; }
        int ContinueCount() const { return continueCount_; } // how many had fallen at the last continue

    private:
        friend class AreaFinishCondition;
        std::string target_;
        int num_ = 0, count_ = 0, continueCount_ = 0;
        bool clearOnCompleated_ = false, isFinished_ = false;
    };
    class OutputRandomBoss {
    public:
        bool IsValid() const { return num_ > 0 && counts_.size() > 0; }
        int Num() const { return num_; }
        const base::OrderedMap<base::Hash, int>& Counts() const { return counts_; } // of each that it may be
        int MaxCount() const { return maxCount_; }

    private:
        friend class AreaFinishCondition;
        base::OrderedMap<base::Hash, int> counts_;
        int num_ = 0, maxCount_ = 0;
        bool clearOnCompleated_ = false, isFinished_ = false;
    };
    const OutputLimitTime& LimitTimeInfo() const { return limitTime_; }
    const OutputDestroyTarget& DestroyTargetInfo() const { return destroyTarget_; }
    const OutputRandomBoss& RandomBossInfo() const { return randomBoss_; }
    bool EnableEnemyAllDestroyCondition() const { return isAllDestroyValid_; }
    bool EnableLimitTimeCondition() const { return limitTime_.IsValid(); }
    bool EnableDestroyTargetCondition() const { return destroyTarget_.IsValid(); }
    bool EnableRandomBossCondition() const { return randomBoss_.IsValid(); }

    // --- how far it is

    class DefeatProgressData {
    public:
        int TotalNum() const { return totalNum_; }
        int Count() const { return count_; }
        float NormalizedRatio() const; // 0 where there is nobody to beat
        void setup(std::set<base::Hash> idset, int total);
        void addTotal(int more) { totalNum_ += more; }
        void clear() { *this = {}; }
        bool addCount(base::Hash hashId);

    private:
        std::set<base::Hash> targetSet_;
        int totalNum_ = 0, count_ = 0;
    };
    const DefeatProgressData& WaveProgress() const { return waveProgress_; }
    const DefeatProgressData& EnemyProgress() const { return enemyProgress_; }

    class ProgressInformation {
    public:
        AreaFinishCondition::RuleType RuleType() const;
        float NormalizeRatio() const;
        int DestroyTargetNum() const;
        int DestroyTargetCount() const;

    private:
        friend class AreaFinishCondition;
        explicit ProgressInformation(const AreaFinishCondition& all) : all_(all) {}
        const AreaFinishCondition& all_;
    };
    ProgressInformation ProgressInfo() const { return ProgressInformation(*this); }

    // --- before the area

    void clear();
    void setWaveData(std::set<base::Hash> waveSet, std::set<base::Hash> enemySet, int waveNum, int totalEnemyNum);
    void addEnemies(int more) { enemyProgress_.addTotal(more); } // than the waves were sure to bring
    void setRandomBossIds(const std::set<base::Hash>& bossIds);
    void setEnemyAllDestroy(bool isClear, bool isValid);
    void setLimitTime(bool isClear, float second); // isClear: to be lasted out
    void setDestroyTarget(bool isClear, const std::string& target, int num);
    void setRandomBoss(bool isClear, int num);
    void areaStart();

    // --- while it runs

    void countDestroyTarget(const std::string& enemyId, bool isNotCounting);
    void countDestroyWave(base::Hash groupHash) { waveProgress_.addCount(groupHash); }
    bool IsPlayerAllDead() const { return isPlayerAllDead_; }
    void IsPlayerAllDead(bool value) { isPlayerAllDead_ = value; }
    bool IsEnemyAllDead() const { return isEnemyAllDead_; }
    void IsEnemyAllDead(bool value) { isEnemyAllDead_ = value; }
    bool IsCustomizedRule() const { return isCustomizedRule_; }

    bool update(); // true: it has just been decided
    bool IsClearArea() const { return isClearArea_; }
    bool IsGameOver() const { return isGameOver_; } // where both are true, the area is cleared
    bool IsTimeOver() const { return syncGameOverStatus_ == GameOverState::TimeOver; }
    bool IsSyncGameOver() const { return syncGameOverStatus_ != GameOverState::None; }
    GameOverState SyncGameOverStatus() const { return syncGameOverStatus_; }
    void SyncGameOverStatus(GameOverState status) { syncGameOverStatus_ = status; }
    void clearContinue();
    void takeBackGameOver(); // to be judged anew

    void setAdditionalTime(float time);  // adds it
    void syncAdditionalTime(float time); // the host's
    float getAdditionalTime() const { return limitTime_.additionalTime_; }
    float getAreaRemainingTime() const; // without a limit the time that has passed

    void checkCurrentPlayerDead();
    bool IsCurrentPlayerDead() const { return isCurrentPlayerDead_; }
    bool IsCurrentPlayerDeadShowGUI() const { return isCurrentPlayerDeadShowGUI_; } // for one check

    // The rule, in lines. Without an id the lines that were made last.
    std::vector<std::string> makeClearConditionMessageText(const std::string& messageId);
    std::vector<std::string> getClearConditionMessageText();
    static std::string getTimeText(int minute, int second);

private:
    bool setSyncGuestGameOverState();
    bool judge();

    DefeatProgressData waveProgress_, enemyProgress_;
    bool isAllDestroyValid_ = true, isAllDestroyFinished_ = false;
    OutputLimitTime limitTime_;
    OutputDestroyTarget destroyTarget_;
    OutputRandomBoss randomBoss_;
    const AreaManager* areaMng_;
    bool isPlayerAllDead_ = false, isEnemyAllDead_ = false, isCustomizedRule_ = false;
    bool isClearArea_ = false, isGameOver_ = false, isStartTimer_ = false;
    GameOverState syncGameOverStatus_ = GameOverState::None;
    std::string conditionMsgCache_;
    bool isCurrentPlayerDead_ = false, isCurrentPlayerDeadShowGUI_ = false;
};
