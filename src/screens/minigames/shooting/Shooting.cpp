/*
 * Runs the shooter as one component that passes each frame on to its display, screens and game.
 * create loads it through the shared arcade, created ties the screens to the game by callbacks,
 * eachUpdate drives them, and destroyed clears the instance and ends the arcade. Handler offers
 * the same to scripts: its callbacks merely set flags, which the bound waits look at.
 */
#include "screens/minigames/shooting/Shooting.h"
#include "app/Game.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "screens/minigames/Arcade.h"
#include "screens/minigames/shooting/GameManager.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "ui/covers/Foreground.h"
#include "ui/text/CountUpFx.h"

COMPONENT(Shooting::Title)
COMPONENT(Shooting::Result)
COMPONENT(Shooting::Shooting)
COMPONENT(Shooting::Handler)

namespace Shooting {

using engine::Routine;
using Sound::Player;

static engine::Ref<Shooting> instance;
static Scenario::MiniGame::Arcade arcade;

// --- sounds

int Shooting::playSE(const std::string& name) { return name.empty() ? -1 : Player::playSE(name); }
void Shooting::playBGM(const std::string& name) {
    if (!name.empty()) Player::playBGM(name);
}
void Shooting::stopAllSE() { Player::stopAllSE(); }
void Shooting::stopBGM() { Player::stopBGM(0); }

// --- from outside

engine::Ref<Shooting> Shooting::Instance() { return instance; }

engine::Subscription Shooting::create(Callback onFinish, Callback onRequest) {
    // Only a fresh start clears the last results; a call while a game exists leaves them alone.
    if (!arcade.isExist()) isPlayed = false, score = 0;
    return arcade.load(
        "sgm_0001", [](const engine::Object& made) { return bool(made.get<Shooting>()); }, std::move(onFinish),
        std::move(onRequest));
}
// Does nothing when no game runs, so callers needn't ask first.
void Shooting::forceStop() {
    if (instance) engine::destroy(instance->object());
}

// --- its life

void Shooting::fields(engine::Fields& f) {
    f("displayManager_", displayManager_);
    f("gameManager_", gameManager_);
    f("title_", title_);
    f("result_", result_);
    f("exitBtn_", exitBtn_);
}

void Shooting::showTitle(bool isShown) { title_->object()->setActive(isShown); }
void Shooting::showResult(bool isShown) { result_->object()->setActive(isShown); }

void Shooting::created() {
    // Set before the setups below, so that whatever they start can already reach the game through
    // Instance().
    instance = this;
    arcade.begin();
    displayManager_->setup();
    const auto begin = [this] {
        gameManager_->beginGame();
        showTitle(false);
        showResult(false);
        exitBtn_->setShown(false);
    };
    // A tap on either screen starts a run in the same way, so a restart needs no path of its own.
    title_->onTapStart_ = result_->onTapRestart_ = begin;
    // The title stays hidden until the game manager's setup reports back. Title ignores taps while
    // hidden, so none can begin a run too early.
    showTitle(false);
    showResult(false);
    exitBtn_->setShown(true);
    gameManager_
        ->setup(
            [this](uint32_t points, uint32_t best) {
                result_->setHighScore(points, best);
                showResult(true);
                exitBtn_->setShown(true);
            },
            [this] {
                showTitle(true);
                exitBtn_->setShown(true);
            })
        .bindTo(*this)
        .subscribe([this](engine::Unit) { showTitle(true); });
}

void Shooting::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    // Comes first, because the exit button, the title and the game all read this frame's fingers
    // from it.
    fInput_.update(true);
    displayManager_->update();
    if (exitBtn_->update(fInput_)) {
        arcade.tellRequest();
        // The request goes out before the object is destroyed, and returning here keeps the rest
        // of the frame from running on a game that is on its way out.
        return engine::destroy(object());
    }
    title_->update(fInput_);
    result_->update();
    gameManager_->update(dt, fInput_);
}

void Shooting::destroyed() {
    // Cleared before arcade.end(), so that anything this call sets off finds no game through
    // Instance().
    instance = nullptr;
    arcade.end();
}

// --- its screens

void Title::update(const InputSystem::FingerInput& finger) {
    if (object()->isActiveInHierarchy() && finger.IsLastTapped && finger.LastTappedParam.isShortTap) onTapStart_();
}

void Result::fields(engine::Fields& f) {
    f("animator_", animator_);
    f("scoreLabel_", scoreLabel_);
    f("highScoreLabel_", highScoreLabel_);
}
void Result::setHighScore(uint32_t score, uint32_t highScore) {
    scoreLabel_->setTargetValue(int64_t(score));
    highScoreLabel_->setTargetValue(int64_t(highScore));
    // Equalling the best counts as a record: 500 points with a best of 500 play the animation, 400
    // don't.
    isHighScore_ = score == highScore;
    // Lets the animation play again for the next result.
    isAnimInisialize_ = false;
}
void Result::update() {
    // Runs while hidden too, so that the finger state is current when the screen appears.
    fingerInput_.update(true);
    if (!object()->isActiveInHierarchy()) return;
    // The animator may not be ready in the first frames, so this is tried again each frame until
    // it has played once.
    if (isHighScore_ && !isAnimInisialize_ && animator_ && animator_->isInitialized()) {
        animator_->play("HighScore");
        isAnimInisialize_ = true;
    }
    if (fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap) onTapRestart_();
}

// --- for scripts

void Handler::setup(Scenario::ScenarioPlayer* player) {
    Base::setup(player);
    // Must come before create, whose callbacks set these flags; a later reset could wipe out an
    // early answer.
    isRequestEnd_ = isEnd_ = false;
    isRunning_ = true;
    if (const auto front = Foreground::Instance()) front->setConcealActive(true);
    // The callbacks can come after the handler is gone, so they hold a Ref and test it before use.
    const engine::Ref<Handler> self = this;
    game_ = Shooting::create(
        [self] {
            if (self) self->isEnd_ = true;
        },
        [self] {
            if (self) self->isRequestEnd_ = true;
        });
}
void Handler::delete_() {
    // The exchange lets a second call skip the shutdown. The subscription is dropped before
    // forceStop, so the handler isn't told of an end it causes itself.
    if (std::exchange(isRunning_, false)) {
        game_.dispose();
        Shooting::forceStop();
        if (const auto front = Foreground::Instance()) front->setConcealActive(false);
    }
    Base::delete_();
}

// A game that is over has nothing more to ask for.
static Routine until(engine::Ref<Handler> handler, std::function<bool()> isSo) {
    while (handler && !isSo()) co_await engine::nextFrame();
}
void Handler::bind(FunctionUtil::FunctionBinder& binder) {
    // Each wait looks at its flags once a frame. It tests the handler first, so a script doesn't
    // hang on one that is gone, and the captured this isn't touched then.
    binder.bindSAE("waitLoadEnd", [this] { return until(this, [this] { return isEnd_; }); });
    binder.bindSAE("waitRequestEnd", [this] { return until(this, [this] { return isRequestEnd_ || isEnd_; }); });
    binder.bindSAE("waitPlayEnd", [this] { return until(this, [this] { return isEnd_; }); });
    binder.bindSA("forceStop", [] { Shooting::forceStop(); });
}

}
