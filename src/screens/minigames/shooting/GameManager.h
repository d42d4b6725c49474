/*
 * Declares the parts that make up a run: its score, its clock, the retry button and the manager
 * that drives them together with the pools. The manager holds references to the other components
 * and passes them out through plain getters, so enemies, patterns and waves reach shared state
 * through GameManager::Instance. The clock stands still until someone calls start, and a run waits
 * in the title until beginGame.
 */
#pragma once
#include "core/FSMBase.h"
#include "engine/Stream.h"
#include "screens/minigames/shooting/Boss.h"
#include "screens/minigames/shooting/Display.h"
#include "screens/minigames/shooting/Units.h"
#include "ui/input/RectTransTransformer.h"

namespace InputSystem {
class FingerInput;
}
namespace UI::NumericText {
class CountUpFx;
class Root;
}

namespace Shooting {

// Only named here, as references to it are enough; whoever calls into it needs Waves.h as well.
class WaveManager;

class ScoreManager : public ComponentEx {
public:
    // Power-ups picked up and ships lost in this run. Both last through a new sortie and go back
    // to 0 with clear.
    int powupLevel = 0, deadCount = 0;
    uint32_t Score() const { return score_; }
    uint32_t HighScore() const { return highScore_; } // since the game was opened
    void clear();
    // Does nothing between onGameOver and the next clear.
    void addScore(uint32_t amount);
    void onGameOver();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::NumericText::CountUpFx> scoreLabel_;
    // The second is raised only by onGameOver, so during a run it can be lower than the first.
    uint32_t score_ = 0, highScore_ = 0;
    bool isGameOver_ = false;
};

// What is left of a run.
class TimeManager : public ComponentEx {
public:
    bool IsStarted() const { return isStarted_; }
    // Goes by the second last shown, so it is also true before a timer is set and after a stop
    // with reset.
    bool IsTimeOver() const { return showingTime_ == 0; }
    // Leaves the clock as it was, running or not; start is separate.
    void setTimer(float seconds);
    void start() { isStarted_ = true; }
    // Without a reset the time left is kept, and start goes on from there.
    void stop(bool isReset);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void setTimeValue(int seconds, bool isImmediate);

    engine::Ref<UI::NumericText::Root> minLabel_, secLabel_;
    float time_ = 0;
    // time_ rounded up, kept to tell when the labels must change.
    int showingTime_ = 0;
    bool isStarted_ = false;
};

// Pressed by a short tap within its rectangle.
class ExitBtn : public ComponentEx {
public:
    // True in a frame with a fitting tap. A hidden button never answers, so it needn't be guarded
    // by the caller.
    bool update(const InputSystem::FingerInput& finger);
    void setShown(bool isShown) { object()->setActive(isShown); }

private:
    std::optional<UI::RectTransTransformer> rtt_;
};

// A run from the title on: who moves when, who hits whom, and how it ends.
class GameManager : public ComponentEx {
public:
    using OnGameOver = std::function<void(uint32_t score, uint32_t highScore)>;

    static GameManager* Instance();                                                           // of the running game
    engine::Stream<engine::Unit> setup(OnGameOver onGameOver, std::function<void()> onRetry); // when all is loaded
    void update(float dt, const InputSystem::FingerInput& finger);
    // Only a wish: the title state picks it up at its next update, and entering the title clears
    // it.
    void beginGame() { isStarted_ = true; }
    void spray(const Bullet::ElemNode& bullet); // what flies where it has hit

    Boss::Manager* BossManager() const { return bossMan_; }
    Unit::Manager* UnitManager() const { return unitMan_; }
    Bullet::Manager* BulletManager() const { return bulletMan_; }
    Item::Manager* ItemManager() const { return itemMan_; }
    ScoreManager& Score() const { return *scoreMan_; }
    TimeManager& Clock() const { return *timeMan_; }
    WaveManager& Waves() const { return *waveMan_; }
    Effect::Manager* FxManager() const { return fxMan_; }
    FxParticle::Manager* FxPtcManager() const { return fxPtcMan_; }
    Unit::ControllerPlayer* Player() const { return player_; } // null outside of a run
    // The ship belongs to the unit pool, so it is only forgotten here, not freed.
    void destroyed() override { player_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    struct Signal {
        // Goes through the same number as the state machine's own signals, so it has to differ
        // from them.
        static constexpr int RetryButtonDown = 1;
    };
    int stateTitle(int signal);
    int statePlay(int signal);
    void beginRun();
    void sortie(float delaySec);
    void dismissPlayer();
    void GameOver();
    void onRetryButtonDown();
    void hitUnits(float dt);
    void buryUnits();
    void pickItems();

    // How long a run lasts. At 0 it would be over at its first check.
    float timeSecond_ = 120;
    std::string titleBgm_, gameBgm_;
    engine::Ref<ScoreManager> scoreMan_;
    engine::Ref<TimeManager> timeMan_;
    engine::Ref<Boss::Manager> bossMan_;
    engine::Ref<Unit::Manager> unitMan_;
    engine::Ref<Bullet::Manager> bulletMan_;
    engine::Ref<Item::Manager> itemMan_;
    engine::Ref<WaveManager> waveMan_;
    engine::Ref<Effect::Manager> fxMan_;
    engine::Ref<FxParticle::Manager> fxPtcMan_;
    engine::Ref<Background::Root> background_;
    engine::Ref<Unit::ModelInfoPlayer> playerUnitInfo_;
    engine::Ref<ExitBtn> retryBtn_;
    bool isStarted_ = false;
    StateMachineBase::FSMBase state_;
    // Both callbacks may be empty; they are checked before the call.
    OnGameOver onGameOver_;
    std::function<void()> onRetry_;
    // Not owned. Set by sortie, and cleared by dismissPlayer before the ship is freed.
    Unit::ControllerPlayer* player_ = nullptr;
};

}
