#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Stream.h"
#include <deque>
#include <set>

class AreaFinishCondition;
class BattleAreaInfo;
class CutDemoManager;
class MapManager;
class UnitBase;
class WaveManager;
class WeatherManager;
enum class BattleScriptActionEventType : int;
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
    static constexpr float LastWaveSlowScale = 0.125f;
    static constexpr float LastWaveFadeStart = 0.5f, LastWaveFadeInTime = 2, LastWaveFadeOutTime = 1;

    // --- for the progress of the battle

    void setup(BattleAreaInfo* areaInfo); // loads it
    bool IsReady() const { return isReady_; }
    bool IsSetuped() const { return isSetup_; }
    bool IsStarted() const { return isStarted_; }
    void IsStarted(bool value) { isStarted_ = value; }
    engine::Stream<engine::Unit> OnSetupAsObservable() const { return onSetup_.stream(); } // its script is ready
    bool IsEndArea() const { return isEndArea_; }
    void clear();
    void clearStage();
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
    void InActionElapsedTime(float seconds) { inActionElapsedTime_ = seconds; }
    bool updateActionElapsedTime(float sendTime); // the host's

    // --- the last blow

    void StartSlowMotion(bool uiHide);
    void EndSlowMotion();
    void skipFinishLastWave();
    bool IsSkipLastWaveSlowEffect() const { return isSkipLastWaveSlowEffect_; }
    void IsSkipLastWaveSlowEffect(bool value) { isSkipLastWaveSlowEffect_ = value; }
    bool IsExecSlowEffect() const { return isExecSlowEffect_; }
    bool IsExecFinishLastWaveFade() const { return isExecFinishLastWaveFade_; }
    bool CompleteFinishLastWaveFade() const { return completeFinishLastWaveFade_; }

    // --- what scripts and others tell each other

    void pushActionEvent(UnitBase* unit, const std::string& typeName);
    void pushActionEvent(UnitBase* unit, BattleScriptActionEventType type);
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
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<WaveManager> waveManager_;
    engine::Ref<MapManager> mapManager_;
    engine::Ref<CutDemoManager> cutDemoManager_;
    engine::Ref<WeatherManager> weatherManager_;
    BattleAreaInfo* areaInfo_ = nullptr; // the progress manager's
    std::unique_ptr<AreaFinishCondition> finishCondition_;
    std::shared_ptr<UnitCtrl::Skill::JustCounts> clearAreaNumChecker_;
    std::unique_ptr<Common::FennicScript::MirelFennicPlayerWrapper> player_;
    engine::Subject<engine::Unit> onSetup_;
    base::OrderedMap<std::string, std::string> registerStrings_;
    std::deque<std::string> actionEvents_;
    std::set<std::string> indestructibleEnemies_;
    std::set<base::Hash> indestructibleExcludedActresses_;

    bool isSetup_ = false, isReady_ = false, isStarted_ = false, isEndArea_ = false, isInAction_ = false;
    float inActionElapsedTime_ = 0, clearTime_ = 0;
    int clearScore_ = 0;
    bool isSkipLastWaveSlowEffect_ = false, isExecSlowEffect_ = false;
    bool isExecFinishLastWaveFade_ = false, completeFinishLastWaveFade_ = false;
};
