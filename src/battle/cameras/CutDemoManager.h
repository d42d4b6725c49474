#pragma once
#include "base/Hash.h"
#include "battle/cameras/CutDemoEvent.h"
#include "battle/cameras/CutType.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include <array>
#include <memory>

class EnemyBase;
class StopDisposable;
class UnitBase;
namespace Common {
class EffectBody;
}

// Plays a battle's short films. Where stages and areas begin and end, the players are put into a cut, a template with
// places for them, a camera and an animator, whose clips tell what happens when. Bosses come and fall on the field
// itself, before a moving camera. All others are away meanwhile.
class CutDemoManager : public ComponentEx, public CutDemoEvent::Receiver {
public:
    using CutType = ::CutType;
    using Callback = std::function<void()>;

    static inline bool isAnimationEnd_g = false; // the present cut has told its end

    // --- loaded for a stage and for each area

    void setupStageData(const std::string& stageCode, base::Hash actressId, base::Hash exActressId);
    bool IsReadyStage() const { return isSetupStage_ && loadingStage_ == 0; }
    void clearStageData();
    void setupAreaData(int areaNumber); // from 1
    bool IsReadyArea() const { return isSetupArea_ && loadingArea_ == 0; }
    void clearAreaData();
    void setAreaStartDemoFinishPosition(engine::Vector3 position, float yaw);

    // --- played

    // One after the other. `isEnd`: the players are put back at its end. The callback comes last; never while the
    // battle begins anew.
    void play(CutType cut, bool isFix, UnitBase* unit, bool isEnd, Callback completion);
    void play(CutType cut, bool isFix, bool isEnd, Callback completion) {
        play(cut, isFix, nullptr, isEnd, std::move(completion));
    }
    bool changeAnimationPlay(const std::string& stateName); // of the present cut; false: there is none
    const std::string& AreaResultDemoId2() const { return areaResultDemoId2_; }
    void stopAll(); // nobody is called back
    void stopFade();
    void reset();
    void initPlayer(); // stands ready for an area
    void setPlayDemoStatus(bool status);
    void addExcludeEffectInDemo(EnemyBase* enemy, Common::EffectBody* effect); // it goes on during this demo

    bool IsRunning() const { return isRunning_; }
    bool IsRunningBossWarning() const { return isRunningBossWarning_; }
    bool IsWaitTargetDestruction() const { return isFinishBossWarning_ && isPlayEnemyDemo_; }
    bool IsSpecialDemo() const; // the character has a beginning of her own
    bool IsBlinkParts() const { return isArmBlink_ || isLegBlink_; }
    const engine::Reactive<bool>& IsAnimationPlayReady() const { return isAnimationPlayReady_; }
    const engine::Reactive<bool>& IsAnimationPlayTiming() const { return isAnimationPlayTiming_; } // it moves

    CutDemoManager();
    ~CutDemoManager() override;
    void created() override;
    void destroyed() override;

private:
    struct Cut {
        std::string name;
        engine::Ref<engine::Object> base,
            live; // the template, and its copy; with little memory only as long as it plays
    };
    struct Place {
        engine::Vector3 position;
        float turn = 0;
    };
    struct PushPauseData;
    using Units = std::vector<engine::Ref<UnitBase>>;
    using Loading = int CutDemoManager::*;

    Cut& cutOf(CutType type) { return cuts_.at(size_t(type)); }
    void load(CutType type, const std::string& name, Loading loading);
    void makeLive(Cut& cut);
    void remove(Cut& cut);

    engine::Routine playMain(CutType type, bool isFix, bool isEnd, Callback completion);
    engine::Routine endBareCut();
    void placePlayers(CutType type, const Cut& cut, const Units& players);
    void finish(const Callback& completion);
    void stop();
    void freeze(bool isFrozen);

    // what each of them adds
    void playStartFuncStageStart(const Cut& cut);
    engine::Routine playStartFuncStageEnd();
    engine::Routine playStartFuncAreaStart();
    void playStartFuncAreaEnd();
    void playStartFuncAreaResult();

    // on the field
    struct BossCamera {
        float fadeinTime, fadeinWait;
    };
    BossCamera playBossCamera(const EnemyBase* boss, size_t index, engine::Transform* target);
    engine::Routine requestEmergencyAlert(engine::Ref<engine::Transform> target, Callback completion);
    engine::Routine targetDestruction(engine::Ref<engine::Transform> target, Callback completion, bool isEscape);
    void inBattleDemoSetup(EnemyBase* boss);
    void inBattleDemoRelease(bool isReset, std::optional<engine::Vector3> target);

    // all others, and the players
    void pushPauseAny(UnitBase* excludeEnemy, bool isVisibleGimmick);
    void popPauseAny();
    Units makeIndexList(bool isPartnerFirst) const;
    void resetPlayer(bool isReset);
    static void setToAreaStart(UnitBase& unit);

    // what the clips call
    void cutDemoPlaySe(CutDemoEvent::PlayerSlot slot, int number) override;
    void cutDemoPlayVoice(CutDemoEvent::PlayerSlot slot, int number) override;
    void cutDemoSpecialPlayVoice() override;
    void playBlink(bool isArm, float seconds) override;
    void avatarFlashOn(CutDemoEvent::ColorType type) override;
    void avatarFlashOff() override;
    void avatarTransAmOn(int color) override;
    void avatarTransAmOff() override;
    void avatarTransAmInterval(float seconds) override;
    void avatarTransAmKeep(float seconds) override;
    void endAnimation() override;

    static inline bool isSavingMemory_ = false;

    base::Hash vActressHash_;
    std::string stageStartDemoId_, stageStartCamId_, areaResultDemoId_, areaResultDemoId2_; // states
    std::array<Cut, 5> cuts_;
    std::array<Place, 5> places_;
    engine::Ref<engine::Object> baseObject_; // stands where the present cut plays
    bool isSetupStage_ = false, isSetupArea_ = false;
    int loadingStage_ = 0, loadingArea_ = 0;

    CutType nowType_ = CutType::None;
    engine::Ref<engine::Object> nowCut_;
    engine::Ref<UnitBase> targetUnit_;
    engine::Reactive<bool> isAnimationPlayReady_, isAnimationPlayTiming_;
    bool isRunning_ = false, isRunningBossWarning_ = false;
    bool isPlayerUse_ = false; // the players are in a cut
    bool isPlaying_ = false;   // the camera moves around a boss
    bool isPlayEnemyDemo_ = false, isFinishBossWarning_ = false;
    std::unique_ptr<PushPauseData> pushPauseData_;
    float lastTimeScale_ = 1;
    bool isTimeScaleChange_ = false;

    std::shared_ptr<StopDisposable> avatarFlashStopHandle_;
    engine::Serial avatarFlashDisposable_, armBlinkDisposable_, legBlinkDisposable_;
    bool isArmBlink_ = false, isLegBlink_ = false;
};
