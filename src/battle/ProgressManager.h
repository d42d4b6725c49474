#pragma once
#include "battle/areas/BattleAreaInfo.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Stream.h"
#include "engine/Subscription.h"
#include "ui/covers/LoadingEffect.h"
#include <array>

class AreaManager;
class BattleResult;
class BattleRuleBuffs;
class BattleStartSetting;
class BattleWarning;
class WaveManager;
enum class SyncStatus : int;
enum class BattleOutcome : uint8_t;

// Leads a battle from its set-up through its areas to the result, also through retries and out of a lost room.
class ProgressManager : public engine::Component {
public:
    static constexpr int UpdateOrder = -50;
    static constexpr int DEFAULT_SUPPORTER_SLOT_ID = 3; // in the player log

    using WaitFunction = std::function<bool()>; // true: wait on
    using Callback = std::function<void()>;

    void setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result,
               const BattleRuleBuffs* buffs);
    void requestDisconnect();            // the room is lost, or the player leaves it
    void giveUp() { isGivenUp_ = true; } // the host, for all of his room
    bool IsGivenUp() const { return isGivenUp_; }
    void exitWithHost();                           // each device after the same banner
    engine::Routine together(SyncStatus progress); // until all players have come so far
    void closeTips(Callback uncovered, float fadeSeconds, Callback unloaded, bool callGC);
    void setupBattleWarning(float limitTime);
    void stopWarning();
    void setDisableSyncUnit(bool status) { isDisableSyncUnit_ = status; }

    BattleAreaInfo& AreaInfo() { return areaInfo_; }
    AreaManager* AreaMan() const { return areaManager_; }
    bool IsFirstArea() const { return nowArea_ == 1; }
    bool IsFinalArea() const { return nowArea_ >= areaNum_; }
    float QuestTotalElapsedTime() const { return questTotalElapsedTime_; } // in action
    void QuestTotalElapsedTime(float seconds) { questTotalElapsedTime_ = seconds; }
    bool IsAbort() const { return isAbort_; } // it is on its way out: nobody new comes
    bool IsReady() const { return isReady_; }
    bool IsEnableTimeSaving() const { return isEnableTimeSaving_; }
    bool IsEnableResetBossPosition() const { return isEnableResetBossPosition_; }
    bool IsDemo() const;
    bool IsRequestBossEscape() const { return isRequestBossEscape_; }
    void IsRequestBossEscape(bool value) { isRequestBossEscape_ = value; }

    std::array<uint8_t, 4> stageFlags{}; // the host's, for the others

    ProgressManager();
    ~ProgressManager() override;
    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // One step a frame, each: from the set-up to the next page, or out of a battle whose room is lost.
    engine::Routine lead();
    engine::Routine leaveLostRoom();

    engine::Routine setupStage();
    engine::Routine makePools();
    engine::RoutineOf<BattleOutcome> playArea(); // none: it is cleared
    engine::Routine showAreaResult();
    engine::Routine retry();
    engine::RoutineOf<bool> waitExit();
    engine::Routine callEnd();
    engine::Routine callEndMulti();
    engine::Routine tellOutcome();
    void removeDisplay();
    void quit(bool isStageKept = false);
    void handOver();

    void readAreaInfo();
    void preparationStageBattle();
    void startArea();
    bool isLoading() const;
    void updateInAction();
    void makeAreaResult();
    void makeBattleResult();
    void clearArea();
    void cover();

    engine::Ref<AreaManager> areaManager_;
    engine::Ref<WaveManager> waveManager_;
    std::shared_ptr<BattleStartSetting> setting_;
    std::shared_ptr<BattleResult> result_;
    const BattleRuleBuffs* buffs_ = nullptr;
    std::unique_ptr<BattleWarning> warning_;
    BattleAreaInfo areaInfo_;
    engine::Routine progress_;
    engine::StreamRun<engine::Unit> display_; // is being made
    engine::Serial areaSetupHandle_, areaResultHandle_, connectingIcon_;
    std::shared_ptr<Common::LoadingEffect::Handle> handle_;
    std::shared_ptr<const void> hurry_; // as long as the screen is covered
    int nowArea_ = 1, areaNum_ = 0;
    float questTotalElapsedTime_ = 0;
    bool isReady_ = false, isClear_ = false, isAbort_ = false, isRunningAreaResult_ = false;
    bool isDisableSyncUnit_ = false, isRequestBossEscape_ = false;
    bool isGivenUp_ = false;
    bool isEnableTimeSaving_ = false, isEnableResetBossPosition_ = false;
    bool prev9x16mode_ = false;
};
