/*
 * Declares the component in which the wave, map, demo and weather managers, the finish rules and
 * the area script meet. A caller runs setup(), polls IsReady(), gives the start with
 * IsStarted(true), polls IsEndArea(), reads score and time, and calls clear() before the next
 * area. Events and registered strings pass between scripts and the battle through small stores
 * kept here. The flags near the end record how far the area and its last blow have come.
 */
#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Stream.h"
#include <array>
#include <deque>
#include <set>

class AreaFinishCondition;
class BattleAreaInfo;
class CutDemoManager;
class MapManager;
class TimeLimitBoss;
class UnitBase;
class WaveManager;
class WeatherManager;
enum class BattleScriptActionEventType : int;
enum class CutType : int;
namespace BattleUI {
class UIAttention;
namespace Tutorial {
class UITutorialCtrl;
}
}
namespace Common::FennicScript {
class MirelFennicPlayerWrapper;
}
namespace FunctionUtil {
class FunctionBinder;
}
namespace UnitCtrl::Skill {
class JustCounts;
}

// Plays the areas of a stage, one after another: loads each, lets its script lead through it, and tells when it is
// over.
class AreaManager : public engine::Component {
public:
    static constexpr int UpdateOrder = -40;
    static constexpr int ACTION_EVENT_QUEUE_MAX = 3; // one more has a place
    static constexpr int ACTION_TIME_EVENT_MAX = 3;
    static constexpr float PERMIT_TIME_DEFERENCE = 2; // seconds that a guest's clock may differ from the host's
    // An eighth of the normal scale, which is 1.
    static constexpr float LastWaveSlowScale = 0.125f;
    static constexpr float LastWaveFadeStart = 0.5f, LastWaveFadeInTime = 2, LastWaveFadeOutTime = 1;

    // --- for the progress of the battle

    void setup(BattleAreaInfo* areaInfo); // loads it
    // True once loading is over, but the script is not read yet: that begins after
    // IsStarted(true).
    bool IsReady() const { return isReady_; }
    // Lets lead() go on after loading. clear() lowers it again and setup() doesn't, so it has to
    // be set anew after each clear().
    void IsStarted(bool value) { isStarted_ = value; }
    // Sent from loadScript(), hence not before IsStarted(true); subscribe earlier than that to be
    // sure of hearing it.
    engine::Stream<engine::Unit> OnSetupAsObservable() const { return onSetup_.stream(); } // its script is ready
    bool IsEndArea() const { return isEndArea_; }
    void clear();
    void clearStage();
    // The argument is ignored; the score is the one stored when an area last came to its end.
    int getClearScore(int = 0) const { return clearScore_; }
    float ClearTime() const { return clearTime_; }

    // --- the area

    AreaFinishCondition& FinishCondition() const { return *finishCondition_; }
    WaveManager* WaveMan() const { return waveManager_; }
    MapManager* MapMan() const { return mapManager_; }
    CutDemoManager* CutMan() const { return cutDemoManager_; }
    UnitCtrl::Skill::JustCounts& ClearAreaNumChecker() const { return *clearAreaNumChecker_; }
    bool IsFirstArea() const;
    bool IsShootingArea() const;
    bool IsDemoBossWarning() const;

    // The clock of limits and scores. It runs only while there is fighting.
    bool IsInAction() const { return isInAction_; }
    void IsInAction(bool value) { isInAction_ = value; }
    float InActionElapsedTime() const { return inActionElapsedTime_; }
    // Setting it back discards time events whose entry time then lies ahead of the clock.
    void InActionElapsedTime(float seconds) { inActionElapsedTime_ = seconds; }
    // False means that the guest's clock was near enough and stayed. True means that it took the
    // host's time or, on the host itself, that there was nothing to take.
    bool updateActionElapsedTime(float sendTime); // the host's

    // --- the last blow

    void StartSlowMotion(bool uiHide);
    void EndSlowMotion();
    void skipFinishLastWave();
    bool IsSkipLastWaveSlowEffect() const { return isSkipLastWaveSlowEffect_; }
    void IsSkipLastWaveSlowEffect(bool value) { isSkipLastWaveSlowEffect_ = value; }
    bool IsExecSlowEffect() const { return isExecSlowEffect_; }
    bool IsExecFinishLastWaveFade() const { return isExecFinishLastWaveFade_; }
    // skipFinishLastWave() raises it at once, without waiting for a fade.
    bool CompleteFinishLastWaveFade() const { return completeFinishLastWaveFade_; }

    // --- what scripts and others tell each other

    void pushActionEvent(UnitBase* unit, const std::string& typeName);
    // Passes the enum's name to the overload above, so both kinds share one queue and its limit.
    void pushActionEvent(UnitBase* unit, BattleScriptActionEventType type);
    // Returned as a copy, so it stays valid after clear() has emptied the store.
    std::string getRegisterStrings(const std::string& key) const; // "" for an unknown one
    void setRegisterStrings(const std::string& key, const std::string& val);
    bool isIndestructibleSignEnemy(const std::string& enemyId) const;
    bool isIndestructibleSignExcludeActress(base::Hash actressId) const;

    void setAllPlayerEnableDeath(bool status);
    void setAllPlayerEnableDamage(bool status);
    void pauseWeather();
    void releaseWeather();

    // All that area scripts can call. It works on one that no hook has seen.
    void bindFunctions(FunctionUtil::FunctionBinder& binder);

    AreaManager();
    ~AreaManager() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // Kept in lead_ and stepped by eachUpdate() instead of being handed to start(), so that
    // clear() can drop it by itself.
    engine::Routine lead();
    engine::Routine load();
    void prepareField();
    void play();
    // clear() calls it only while isExecFinishLastWaveFade_ is set, as it also turns the fader
    // black.
    void takeBackLastBlow();

    void syncAreaStatus();
    void updateInAction();
    void remainingTimeMessage();
    void updateScriptTimeActionEvent();
    engine::Routine loadScript(std::string scriptName);
    void setupAreaResultClearData();
    void showRemainingTime();

    // --- what scripts call

    void bindBattle(FunctionUtil::FunctionBinder& binder);
    void bindUnits(FunctionUtil::FunctionBinder& binder);
    void bindFacts(FunctionUtil::FunctionBinder& binder);
    void bindDemos(FunctionUtil::FunctionBinder& binder);
    void bindLessons(FunctionUtil::FunctionBinder& binder);
    static void eachPlayer(const std::function<void(UnitBase&)>& f);
    static void setPlayerEnableCtrl(bool status);
    static void setPlayerEnableInput(bool status);
    static void setAllUnitAssistance(bool status);

    void startWaveBattle();
    void setClearArea();
    engine::Routine waitEndWaveBattle();
    engine::Routine waitEndSpecifiedWaveBattle(int wave);
    engine::Routine waitEndWaveOrActionEvent();
    engine::Routine onFinishLastWave();
    engine::Routine hearOut();
    engine::Routine onFinishAreaEnd();
    void finishLastWaveFadeOut();
    engine::Routine waitSlowMotionEffect();
    engine::Routine waitAction();
    engine::Routine waitFade(float alpha, float seconds);
    engine::Routine setAllEnemies(std::function<void(UnitBase&)> f);
    void setAreaTimeLimit(bool isAreaClear, float second);
    // The wait is measured on the fight clock, so it stands still whenever IsInAction() is false.
    void setTimeActEvent(const std::string& eventName, float time);
    void resetActionEvent();

    engine::StreamRun<engine::Unit> playCut(CutType cut, bool isEnd); // until it is over
    engine::Routine startBattleStartStageDemo();
    engine::Routine startBattleStartAreaDemo();
    engine::Routine startBattleStartTutorial();
    engine::Routine startBattleClearAreaDemo();
    engine::Routine startBattleClearStageDemo();
    void showClearCondition();

    void requestTalk(const std::string& script, const std::string& label, bool isOverBattle);
    engine::Routine executeTalk(std::string script, std::string label, bool isOverBattle);
    engine::Routine waitTalk();

    engine::Routine waitPlayerAction(int mission);
    engine::Routine loadAttention(bool isInBattle);
    engine::Routine openTips(std::string tipsId, bool isSquare);
    engine::Routine selectOperationAssistance();
    engine::Routine prepareUITutorial();
    engine::Routine addUITutorialWindow(int type);

    // These four managers are used without a null check, so they must be assigned before setup()
    // is called.
    engine::Ref<WaveManager> waveManager_;
    engine::Ref<MapManager> mapManager_;
    engine::Ref<CutDemoManager> cutDemoManager_;
    engine::Ref<WeatherManager> weatherManager_;
    // Holds the course of the current area; an empty routine means that none is under way.
    engine::Routine lead_;
    // Not owned. It is null before the first setup(), which is why IsFirstArea() and
    // IsShootingArea() test it. clear() keeps it, so the object has to stay valid until setup()
    // replaces it.
    BattleAreaInfo* areaInfo_ = nullptr; // the progress manager's
    // Holds a pointer back to this manager, so it must not outlive it.
    std::unique_ptr<AreaFinishCondition> finishCondition_;
    std::unique_ptr<UnitCtrl::Skill::JustCounts> clearAreaNumChecker_;
    std::unique_ptr<TimeLimitBoss> timeLimitBoss_;
    std::unique_ptr<Common::FennicScript::MirelFennicPlayerWrapper> player_; // none while the script loads
    engine::Subject<engine::Unit> onSetup_;

    // What scripts hear of, and what they tell.
    struct TimeActionEvent {
        // False marks a free slot, which the next setTimeActEvent() may take over.
        bool isEnable = false;
        // entryTime is a reading of the clock and waitTime a length: 12 and 5 make the event due
        // at 17.
        float entryTime = 0, waitTime = 0; // in action
        std::string eventName;
    };
    // First in, first out. A name can be queued again once its earlier entry has been taken off.
    std::deque<std::string> actionEvents_;
    std::array<TimeActionEvent, ACTION_TIME_EVENT_MAX> timeEvents_;
    // setRegisterStrings() refuses empty keys and values, so an empty answer from
    // getRegisterStrings() means an unknown key.
    base::OrderedMap<std::string, std::string> registerStrings_;
    std::set<std::string> indestructibleEnemies_;
    std::set<base::Hash> indestructibleExcludedActresses_;

    // The stages of an area in order: loaded, allowed to start, finished, result stored. lead()
    // raises the first and the last itself and waits for the two between.
    bool isReady_ = false, isStarted_ = false, isFinishArea_ = false, isEndArea_ = false;
    // The first gates the clock; the second keeps the alert about the remaining time to one
    // showing per area.
    bool isInAction_ = false, isRemainingTimeTold_ = false;
    // The running clock can jump on a guest when the host's differs too much; clearTime_ is its
    // reading when the result was stored.
    float inActionElapsedTime_ = 0, clearTime_ = 0;
    int clearScore_ = 0;
    bool isSkipLastWaveSlowEffect_ = false, isExecSlowEffect_ = false;
    // While the first is set, the time scale may still be slowed, and clear() has to restore it.
    bool isExecFinishLastWaveFade_ = false, completeFinishLastWaveFade_ = false;

    bool isExecute_ = false; // a talk
    engine::Ref<BattleUI::UIAttention> attention_;
    engine::Ref<BattleUI::Tutorial::UITutorialCtrl> tutorialCtrl_;
};
