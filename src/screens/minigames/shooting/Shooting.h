#pragma once
#include "engine/Subscription.h"
#include "engine/animation/Animator.h"
#include "screens/minigames/MiniGame.h"
#include "screens/minigames/shooting/Display.h"
#include "ui/input/FingerInput.h"

namespace UI::NumericText {
class CountUpFx;
}

// A shooter on an old tube: two minutes for as many points as can be had. It runs over whatever page or scene is open.
namespace Shooting {

class ExitBtn;
class GameManager;

// Waits for a short tap anywhere.
class Title : public ComponentEx {
public:
    std::function<void()> onTapStart_;
    void update(const InputSystem::FingerInput& finger);
};

class Result : public ComponentEx {
public:
    std::function<void()> onTapRestart_;
    void update();
    void setHighScore(uint32_t score, uint32_t highScore);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> animator_;
    engine::Ref<UI::NumericText::CountUpFx> scoreLabel_, highScoreLabel_;
    InputSystem::FingerInput fingerInput_{false};
    bool isHighScore_ = false, isAnimInisialize_ = false;
};

class Shooting : public ComponentEx {
public:
    using Callback = std::function<void()>;

    static inline bool isPlayed = false;         // a run has come to its end
    static inline uint32_t score = 0;            // the best one
    static inline std::string titleBgm, gameBgm; // empty: its own

    static engine::Ref<Shooting> Instance(); // null: none runs
    // `onFinish` is told when the game is gone, also when it couldn't come; `onRequest` when the player wants to leave.
    static engine::Subscription create(Callback onFinish, Callback onRequest);
    static void forceStop();
    static void setTitleBgm(const std::string& name) { titleBgm = name; }
    static void setGameBgm(const std::string& name) { gameBgm = name; }
    static int playSE(const std::string& name);
    static void playBGM(const std::string& name);
    static void stopAllSE();
    static void stopBGM();

    Display::Manager* DisplayManager() const { return displayManager_; }
    GameManager* Manager() const { return gameManager_; }
    const InputSystem::FingerInput& FingerInput() const { return fInput_; }

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void showTitle(bool isShown);
    void showResult(bool isShown);

    engine::Ref<Display::Manager> displayManager_;
    engine::Ref<GameManager> gameManager_;
    engine::Ref<Title> title_;
    engine::Ref<Result> result_;
    engine::Ref<ExitBtn> exitBtn_;
    InputSystem::FingerInput fInput_{false};
};

// For scripts, as one of the games within a scene.
class Handler : public Scenario::MiniGame::Base {
public:
    void setup(Scenario::ScenarioPlayer* player) override;
    void delete_() override;
    std::string BindName() const override { return "SubGame_Shooting"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;

private:
    bool isRunning_ = false, isRequestEnd_ = false, isEnd_ = false;
    engine::Subscription game_;
};

}
