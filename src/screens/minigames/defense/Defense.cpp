#include "screens/minigames/defense/Defense.h"
#include "app/Game.h"
#include "core/ServiceLocator.h"
#include "core/time/AppTime.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "screens/minigames/Arcade.h"
#include "screens/minigames/defense/GameManager.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"

COMPONENT(Defense::Defense)
COMPONENT(Defense::Handler)

namespace Defense {

using engine::Routine;
using Signal = StateMachineBase::FSMBase::Signal;
using Sound::Player;

static engine::Ref<Defense> instance;
static Scenario::MiniGame::Arcade arcade;

// --- from outside

engine::Ref<Defense> Defense::Instance() { return instance; }
int Defense::playSE(const std::string& id) { return id.empty() ? -1 : Player::playSE(id); }
void Defense::playBGM(const std::string& id) {
    if (!id.empty()) Player::playBGM(id);
}
float Defense::DeltaTime() { return Common::AppTime::DeltaTime() * timeScale; }
void Defense::record(int points, bool isKept) {
    isCleared |= isKept;
    score = std::max(score, points);
}

engine::Subscription Defense::create(Callback onFinish, Callback onRequest) {
    if (!arcade.isExist()) isCleared = false, score = 0;
    return arcade.load(
        "sgm_0004", [](const engine::Object& made) { return bool(made.get<Defense>()); }, std::move(onFinish),
        std::move(onRequest));
}
void Defense::forceStop() {
    if (instance) engine::destroy(instance->object());
}

// --- its life

void Defense::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("animator_", animator_);
    f("assetData", assetData);
    f("scoreMan_", scoreMan_);
    f("nowMode", nowMode);
    f("modeMax", modeMax);
    f("baseColor", baseColor);
    f("titleOption", titleOption);
    f("stageData_", stageData_);
    f("titleUI_", titleUI_);
    f("exitBtn_", exitBtn_);
    f("changeBtn_", changeBtn_);
    f("gameManager_", gameManager_);
    f("gameUI_", gameUI_);
}

void Defense::created() {
    instance = this;
    arcade.begin();
    // Whoever starts it may have covered the screen.
    if (const auto front = Foreground::Instance()) front->UniversalFader()->play(0, 0, nullptr, true, true);
    if (const auto fader = ServiceLocator<Fx::Fader>::Instance()) fader->play(0, 0, false);
    timeScale = 1;
}
void Defense::started() {
    showField();
    changeBtn_->setShown(modeMax >= 2);
    scoreMan_->setup(modeMax);
    go<&Defense::stateTitle>();
}
// All of the field's width, however high the screen is.
void Defense::showField() {
    const float aspect = float(engine::Screen::height()) / float(std::max(1, engine::Screen::width()));
    camera_->setOrthographicSize(assetData->designResolution.y / 2 * std::max(1.f, aspect / 1.7777778f));
}
void Defense::eachUpdate() {
    showField();
    finput_.update(true);
    state_.update();
}
void Defense::destroyed() {
    instance = nullptr;
    arcade.end();
}

void Defense::shakeDisplay() {
    if (animator_) animator_->setTrigger("GlitchShot");
}
void Defense::showGame(bool isShown) {
    gameUI_->object()->setActive(isShown);
    gameManager_->object()->setActive(isShown);
    titleUI_->object()->setActive(!isShown);
}

int Defense::stateTitle(int signal) {
    if (signal == Signal::ENTER) {
        showGame(false);
        playBGM(assetData->bgmInfo.titleBgm);
        titleUI_->init();
        scoreMan_->init();
    }
    if (signal != Signal::EXECUTE) return 0;
    changeBtn_->paint();
    titleUI_->updateDisp();
    if (changeBtn_->update(finput_)) {
        go<&Defense::stateModeChange>();
    } else if (exitBtn_->update(finput_)) {
        arcade.tellRequest();
        engine::destroy(object());
    } else if (finput_.IsLastTapped && finput_.LastTappedParam.isShortTap) {
        go<&Defense::stateGame>();
    }
    return 0;
}
int Defense::stateModeChange(int signal) {
    if (signal == Signal::ENTER) {
        stateTime_ = 0.5f;
        shakeDisplay();
        nowMode = (nowMode + 1) % modeMax;
    }
    if (signal == Signal::EXECUTE && (stateTime_ -= DeltaTime()) <= 0) go<&Defense::stateTitle>();
    return 0;
}
int Defense::stateGame(int signal) {
    if (signal == Signal::ENTER) {
        showGame(true);
        gameManager_->init(stageData_.at(size_t(nowMode)));
    }
    if (signal == Signal::EXECUTE && gameManager_->isExitGame) go<&Defense::stateTitle>();
    return 0;
}

// --- for scripts

void Handler::setup(Scenario::ScenarioPlayer* player) {
    Base::setup(player);
    isRequest_ = isEnd_ = false;
    isRunning_ = true;
    if (const auto front = Foreground::Instance()) front->setConcealActive(true);
    const engine::Ref<Handler> self = this;
    game_ = Defense::create(
        [self] {
            if (self) self->isEnd_ = true;
        },
        [self] {
            if (self) self->isRequest_ = true;
        });
}
void Handler::delete_() {
    if (std::exchange(isRunning_, false)) {
        game_.dispose();
        Defense::forceStop();
        if (const auto front = Foreground::Instance()) front->setConcealActive(false);
    }
    Base::delete_();
}

static Routine until(engine::Ref<Handler> handler, std::function<bool()> isSo) {
    while (handler && !isSo()) co_await engine::nextFrame();
}
void Handler::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSAE("waitLoadEnd", [this] { return until(this, [this] { return instance || isEnd_; }); });
    binder.bindSAE("waitRequestEnd", [this] { return until(this, [this] { return isRequest_ || isEnd_; }); });
    binder.bindSAE("waitPlayEnd", [this] { return until(this, [this] { return isEnd_; }); });
    binder.bindSA("forceStop", [] { Defense::forceStop(); });
}

}
