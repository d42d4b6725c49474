#pragma once
#include "core/CachedSharedMaterials.h"
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/covers/LoadingEffect.h"
#include <array>

class Actress_Start_Stage_DemoTableAccessor;
class AreaManager;
class BattleDefines;
class BattleLogManager;
class BattleResult;
class BattleRuleBuffs;
class BattleStartSetting;
class BulletManager;
class CollisionManager;
class CommunicateTalk;
class CutDemoManager;
class FollowupCameraCtrl;
class MouseCtrl;
class ProgressManager;
class Synchronizer2;
class TransAmCloneDischarger;
class UnitManager;
class WaveManager;
class WindTrailDischarger;
namespace Scenario {
class ScenarioPlayerBattle;
}
namespace TexClusterForImage {
class ManagerRoot;
}

enum class BattleOutcome : uint8_t { None, Retried, Retired, LostRoom }; // a won one needs none

// The root of a battle, on the template "battle". It sets the battle up and answers what the rest asks about it.
class Battle : public engine::Component {
public:
    static constexpr int UpdateOrder = -60;

    static Battle* Instance() { return instance_g.get(); } // null outside of battles
    static bool isOnline() { return Instance() && Instance()->IsOnlineMode(); }
    static bool isFighting() { return Instance() && Instance()->IsinBattle(); }
    void setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result);

    // --- what is played

    const BattleStartSetting* Setting() const { return setting_.get(); } // null until the set-up has begun
    const BattleStartSetting* StartSetting() const { return setting_.get(); }
    const std::string& GameId() const;
    const std::string& StageId() const;
    const Stage_Data_TableAccessor::Line* NowStageDataLine() const; // null, with a report, for a stage without a row
    const Actress_Start_Stage_DemoTableAccessor& ActressDemoTable() const;
    bool IsHard() const; // all but the easy level of a normal quest
    bool IsDebugMode() const;
    bool IsTutorial() const;
    bool IsTutorialFirstStage() const;
    bool IsPractice() const;
    bool IsHighDifficultyMode() const { return highDifficulty_ != 0; }
    static inline bool isEnableMarch = false; // battles come in a row, with one party
    std::vector<std::string> charaMusicList;  // of the characters' special skills

    // --- who plays

    bool IsOnlineMode() const { return isOnlineMode_; }
    bool IsHost() const;
    int MyPlayerNum() const { return myPlayerNum_; } // the player's own slot, from 0
    int BattlePlayerMax() const { return isOnlineMode_ ? 4 : 1; }
    bool isExistPlayer(int slot) const;
    int getPlayerId2StuffId(int playerSlot) const; // its place among those who play; -1: nobody's
    int getCollaboLegListIndex(int slot) const;
    bool IsEnableCautionVexil(base::Hash actressId) const;
    bool IsEnableCautionVexil() const; // of the current character

    // --- its parts. Those of the areas come through the progress manager

    ProgressManager* ProgressMan() const { return progressManager_; }
    AreaManager* AreaMan() const;
    WaveManager* WaveMan() const;
    CutDemoManager* CutMan() const;
    UnitManager* UnitMan() const { return unitManager_; }
    CommunicateTalk* CommTalk() const { return commTalk_; }
    BattleDefines* Defines() const { return defines_.get(); }
    BattleRuleBuffs* RuleBuffs() const { return ruleBuffs_.get(); }
    BattleLogManager* LogMan() const { return battleLogManager_.get(); } // null before the set-up
    Scenario::ScenarioPlayerBattle* ScenarioBattle() const { return scenarioBattle_; }
    FollowupCameraCtrl* FollowupCam() const { return followCamera_; }
    MouseCtrl* getMouseCtrl() const { return mouseCtrl_; }
    ::WindTrailDischarger* WindTrailDischarger() const { return windTrailDischarger_.get(); }
    ::TransAmCloneDischarger* TransAmCloneDischarger() const { return transAmCloneDischarger_.get(); }
    ::CachedSharedMaterials& CachedSharedMaterials() { return cachedSharedMaterials_; }
    TexClusterForImage::ManagerRoot* TexClusterManager() const;

    // --- how it stands

    bool IsDemo() const;
    bool IsDemoBossWarning() const;
    bool IsInAction() const;
    bool IsinBattle() const; // a wave runs, no demo plays, and the player may act
    bool IsAbort() const;
    bool isDispFailed() const; // the failure screen is open
    bool IsDisplayDialog() const { return *isDisp_; }
    bool IsEnableUI() const { return isEnableUI_; }
    void IsEnableUI(bool value) { isEnableUI_ = value; }
    bool IsHiEffectMode() const { return isHiEffectMode_; }
    bool IsAutoMove() const { return false; }
    bool IsEasyMode() const { return isEasyMode_; }
    void setEasyMode() { isEasyMode_ = true; }
    bool IsDisableAutoPilot() const { return isDisableAutoPilot_; }
    void setDisableAutoPilot(bool status) { isDisableAutoPilot_ = status; }
    void setTextureResolutionType(bool isBattleSetting);

    // --- how it is left

    // The first outcome counts until the next area begins. A lost room beats each other one, at any time.
    void end(BattleOutcome outcome, int retryType = 0);
    void forgetEnd(); // but a lost room
    BattleOutcome Outcome() const { return outcome_; }
    bool IsRetry() const { return outcome_ == BattleOutcome::Retried; }
    int RetryType() const { return IsRetry() ? retryType_ : 0; }
    bool IsExit() const { return outcome_ == BattleOutcome::Retired || outcome_ == BattleOutcome::LostRoom; }
    bool IsExitRequest() const { return isExitRequest_; } // the banner before it still plays
    void IsExitRequest(bool value) { isExitRequest_ = value; }
    bool IsExitOrRequest() const { return IsExit() || isExitRequest_; }

    // --- a lost room, a closed quest

    bool checkOnline();     // true: the room is lost
    bool checkOnlineDisp(); // the same, asked while a demo plays; then this battle is over
    static const char* getMultiDisconnectMessageId();

    // Dots that tell how far the loading is.
    void beginBattleLoadProgress();
    void addLoadProgress(const std::string& label);
    void endBattleLoadProgress();

    Battle();
    ~Battle() override;
    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    int phaseNone(int) { return 0; }
    int phaseMain(int signal);
    int phaseQuitBattle(int signal);
    int phaseOutsidePeriod(int signal);

    engine::Routine setupMain();
    engine::Routine callStartGame();
    engine::Routine callStartGameMulti();
    bool checkQuit(); // the room is lost, and so is this battle
    engine::Routine setupPlayerUnit();
    engine::Stream<engine::Unit> generatePlayer(int slot, bool isLocal, bool isAssistance); // until she is there
    engine::Routine setupPlayerVoice();
    void makeIndex();

    void displayDisconnect();
    void displayOutsidePeriod();
    void uncover();
    void showMessage(const std::string& messageId);
    void ForceExitBattle();

    static inline engine::Ref<Battle> instance_g;
    std::shared_ptr<BattleStartSetting> setting_;
    std::shared_ptr<BattleResult> result_;
    engine::Ref<ProgressManager> progressManager_;
    engine::Ref<UnitManager> unitManager_;
    engine::Ref<BulletManager> bulletManager_;
    engine::Ref<CommunicateTalk> commTalk_;
    engine::Ref<FollowupCameraCtrl> followCamera_;
    engine::Ref<Scenario::ScenarioPlayerBattle> scenarioBattle_;
    engine::Ref<CollisionManager> collisionManager_;
    engine::Ref<MouseCtrl> mouseCtrl_;
    engine::Ref<Synchronizer2> synchronizer_;
    std::unique_ptr<BattleDefines> defines_;
    std::unique_ptr<BattleRuleBuffs> ruleBuffs_;
    std::unique_ptr<BattleLogManager> battleLogManager_;
    std::unique_ptr<::WindTrailDischarger> windTrailDischarger_;
    std::unique_ptr<::TransAmCloneDischarger> transAmCloneDischarger_;
    ::CachedSharedMaterials cachedSharedMaterials_;
    std::shared_ptr<Common::LoadingEffect::Handle> progressDotHandle_;
    StateMachineBase::FSMBase state_;
    std::array<int, 4> reverseList_{};
    BattleOutcome outcome_ = BattleOutcome::None;
    int myPlayerNum_ = 0, highDifficulty_ = 0, retryType_ = 0;
    bool isDisconnected_ = false, isHostLosted_ = false; // until the next battle
    bool isOutsidePeriod_ = false, isOnlineMode_ = false;
    std::shared_ptr<bool> isDisp_ = std::make_shared<bool>(false); // shared with the message, which outlives the battle
    bool isEasyMode_ = false, isDisableAutoPilot_ = false, isHiEffectMode_ = false;
    bool isEnableUI_ = true, isExitRequest_ = false;
};
