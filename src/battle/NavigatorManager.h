/*
 * Declares the situations that can be spoken about and the single object that chooses among them.
 * Callers report through the timing methods, which mostly just note a SituationType; the line
 * follows later from update(). initialize() must come before Instance() is used, and release()
 * ends it. Rows of the table, with the time each was last spoken, live in situationData_, and the
 * rest of the private state describes the line now running and the reports still waiting.
 */
#pragma once
#include "base/Hash.h"
#include "core/FSMBase.h"
#include <array>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <vector>

class EnemyParams;

namespace BattleNavigator {

// setup() casts the table's numbers to these values and uses them as keys, and overrideTypes holds
// the same numbers. A value changed here no longer finds its row.
enum class SituationType : int {
    None = 0,
    StartQuest = 100100,
    StartQuestWave,
    AreaClear = 100200,
    StageClear,
    HP50PercentLess = 100300,
    HP25PercentLess,
    // These seven must stay consecutive, since checkQuestTime() adds an index from 0 to 6 to the
    // first.
    QuestTime001 = 100401,
    QuestTime002,
    QuestTime003,
    QuestTime004,
    QuestTime005,
    QuestTime006,
    QuestTime007,
    RareEnemyAppearance = 100500,
    MiddleBossAppearance,
    LargeBossAppearance,
    SpecialBossAppearance,
    DefeatedTarget = 100600,
    DefeatedAll,
    DefeatedTargetParts = 100700,
    ChanceTimingBoss = 100800,
};

// The voice that comments on a battle. Whatever is reported within half a second competes, and the most important line
// is spoken.
class NavigatorManager {
public:
    static constexpr const char* NAVIGATOR_ACB_FILE_NAME = "voice_battle_sys";
    static constexpr int NAVIGATOR_VOICE_PLAYER_ID = 99;
    static constexpr float NAVIGATOR_VOICE_DELAY_TIME = 0.5f;
    using Callback = std::function<void()>;

    static NavigatorManager* Instance() { return instance_g.get(); } // null outside of battles
    static void initialize(bool isTutorial, Callback loadCompleted);
    static void release();
    void update();

    void battleStart(); // of an area
    void battleEnd() { state_.call(END_BATTLE); }
    void battleRestart() { state_.call(RESTART_BATTLE); }
    void retryReset();

    void startStageTiming(int areaNumber);
    void startAreaTiming(int areaNumber);
    void areaCrearTiming() { registerSituation(SituationType::AreaClear); }
    void stageCrearTiming() { registerSituation(SituationType::StageClear); }
    void chanceTimingBoss() { registerSituation(SituationType::ChanceTimingBoss); }
    void enemyAppearanceTiming(int enemyType, const std::string& enemyId, const std::string& modelName);
    void defeatedBossTiming(const std::string& enemyId);
    void defeatedBossParts(bool isLockEnable, const EnemyParams* params);
    void playSituationSpecialVoice(SituationType situation, const std::string& voiceId, float delay, float afterDelay,
                                   const std::string& cueSheet);
    // Called once after each line of this situation, from the update that finds it silent. The
    // callback stays set for later lines.
    void setSituationPlayCompleatedCallback(SituationType situation, Callback callback); // its line has ended
    bool isPlayingNaviVoice() const;

    NavigatorManager();
    ~NavigatorManager();

private:
    enum Signal { START_BATTLE = 1, END_BATTLE, RESTART_BATTLE, RETRY_BATTLE };
    struct Situation { // a row of the table
        int firstPriority, category, secondPriority;
        // playRatio is a chance, where 1 or more means without a draw and 0 or less never.
        // ignoreTime is the pause on the area's clock before the same situation may speak again.
        float playRatio, ignoreTime;
        std::vector<base::Hash> voiceIds, combinations;
        // Situations that may interrupt this one while it speaks.
        std::set<uint32_t> overrideTypes;
        float lastPlayTime = 0; // of the area; 0: never
        Callback playCompletedCallback = {};
    };
    struct Step { // of a line that is put together
        float delay = 0;
        std::string cue, cueSheet; // "": only the delay
    };

    void setup(bool isTutorial, Callback loadCompleted);
    void forgetTimes();
    void registerSituation(SituationType type);
    void updateSituation();
    Situation* find(SituationType type);
    bool mayPlay(Situation& situation, SituationType type);
    bool isWithinIgnoringTime(const Situation& situation) const;
    void play(Situation& situation);
    void onPlayed(Situation& situation);
    std::vector<Step> stepsOf(base::Hash combination) const;
    void playSteps(std::vector<Step> steps);
    void updateSteps(float deltaTime);
    void stop();
    void checkHitPoints();
    void checkQuestTime();

    int stateBattleStart(int signal);
    int stateBattle(int signal);
    int stateBattleEnd(int signal);
    // Takes no notice of any signal, RETRY_BATTLE included, so the tutorial never leaves this
    // state and no callback for a line's end comes from it. Special voices can still be played.
    int stateTutorial(int) { return 0; }
    void common(int signal);

    static inline std::unique_ptr<NavigatorManager> instance_g;
    StateMachineBase::FSMBase state_;
    bool isTutorial_ = false;
    std::map<SituationType, Situation> situationData_;
    // Points into situationData_, whose entries keep their addresses because it is a std::map. It
    // may still be set after the line has ended.
    Situation* currentPlayingData_ = nullptr; // who spoke last
    // -1 if no voice was started or the last one was stopped.
    int voiceHandle_ = -1;
    std::deque<Step> steps_; // still to come
    // What is left of the delay before the first of steps_.
    float stepTime_ = 0;
    std::vector<SituationType> registSituationTypes_;
    float delayTime_ = 0, continueTimeBuffer_ = 0;
    std::array<bool, 2> isPlayHPVoices_{};
    // True while the remaining time is below the step, so that crossing it reports once.
    std::array<bool, 7> isPlayQuestTimeVoices_{};
};

}
