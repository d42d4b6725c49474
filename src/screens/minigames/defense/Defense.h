#pragma once
#include "core/ComponentEx.h"
#include "core/FSMBase.h"
#include "engine/Subscription.h"
#include "screens/minigames/MiniGame.h"
#include "screens/minigames/defense/Stage.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Animator;
}

// Missiles fall on five cities, and three guns are there to burst them: chains score. It runs over whatever page or
// scene is open.
namespace Defense {

class ChangeBtn;
class ExitBtn;
class GameManager;
class GameUI;
class ScoreManager;
class TitleUI;

class Defense : public ComponentEx {
public:
    using Callback = std::function<void()>;

    static inline bool isCleared = false; // the city was kept for long enough
    static inline int score = 0;          // the best one
    static inline float timeScale = 1;
    int nowMode = 0;
    engine::Ref<AssetData> assetData;
    std::vector<engine::Ref<engine::Object>> titleOption; // shown while that mode is chosen

    static engine::Ref<Defense> Instance(); // null: none runs
    // `onFinish` is told when the game is gone, also when it couldn't come; `onRequest` when the player wants to leave.
    static engine::Subscription create(Callback onFinish, Callback onRequest);
    static void forceStop();
    static int playSE(const std::string& id);
    static void playBGM(const std::string& id);
    static float DeltaTime();
    static void record(int points, bool isKept);
    engine::Colour nowBaseColor() const { return baseColor.at(size_t(nowMode)); }
    engine::Colour nextBaseColor() const { return baseColor.at(size_t((nowMode + 1) % modeMax)); }
    ScoreManager* ScoreMan() const { return scoreMan_; }
    void shakeDisplay();

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    int stateTitle(int signal);
    int stateModeChange(int signal);
    int stateGame(int signal);
    template <int (Defense::*state)(int)>
    void go() {
        state_.transition(StateMachineBase::FSMBase::state<state>(this));
    }
    void showGame(bool isShown);
    void showField();

    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Animator> animator_;
    engine::Ref<ScoreManager> scoreMan_;
    int modeMax = 1;
    std::vector<engine::Colour> baseColor{{1, 0, 0, 1}, {0, 1, 0.5f, 1}};
    std::vector<engine::Ref<StageData>> stageData_;
    engine::Ref<TitleUI> titleUI_;
    engine::Ref<ExitBtn> exitBtn_;
    engine::Ref<ChangeBtn> changeBtn_;
    engine::Ref<GameManager> gameManager_;
    engine::Ref<GameUI> gameUI_;
    InputSystem::FingerInput finput_{false};
    StateMachineBase::FSMBase state_;
    float stateTime_ = 0;
};

// For scripts, as one of the games within a scene.
class Handler : public Scenario::MiniGame::Base {
public:
    void setup(Scenario::ScenarioPlayer* player) override;
    void delete_() override;
    std::string BindName() const override { return "SubGame_Defense"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;

private:
    bool isRunning_ = false, isRequest_ = false, isEnd_ = false;
    engine::Subscription game_;
};

}
