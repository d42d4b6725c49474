#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Canvas.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/minigames/drag/DragAction.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(Scenario::MiniGame::DragAction::Milking::Stage)
COMPONENT(Scenario::MiniGame::DragAction::Milking::Body)

namespace Scenario::MiniGame::DragAction {

using engine::Routine, engine::clamp01;
using Sound::Player;

void BodyBase::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("collider_", collider_);
}
engine::Vector2 BodyBase::wayOf(const InputSystem::FingerInput::DraggedParam& drag) {
    const int64_t frame = engine::Time::frame();
    if (std::exchange(wayFrame_, frame) + 1 != frame) way_ = nextWay_ = {}; // another stroke
    nextWay_ += drag.srcPos - drag.dstPos;
    if ((wayTime_ += engine::Time::delta()) >= 0.015f) way_ = std::exchange(nextWay_, {}), wayTime_ = 0;
    return way_;
}
void BodyBase::setEnableInput(bool enabled) {
    if (btn_) btn_->object()->setActive(enabled);
    if (collider_) collider_->object()->setActive(enabled);
}

namespace Milking {

// --- the stage

void Stage::Udder::fields(engine::Fields& f) {
    f("udderAnim", udderAnim);
    f("milkAnim", milkAnim);
    f("posRoot", posRoot);
    f("rotRoot", rotRoot);
    f("sclRoot", sclRoot);
    f("posDef", posDef);
    f("posRange", posRange);
    f("sclDef", sclDef);
    f("sclRange", sclRange);
    f("milkRenderer_", milkRenderer_);
    f("milkEmpty_", milkEmpty_);
    f("milkFull_", milkFull_);
}
void Stage::fields(engine::Fields& f) {
    NodeManager::fields(f);
    f("udder_", udder_);
    f("udderCamera_", udderCamera_);
    f("state1Sep_", state1Sep_);
    f("state2Sep_", state2Sep_);
    f("state3Sep_", state3Sep_);
    f("state4Sep_", state4Sep_);
}

void Stage::Udder::reset() {
    if (udderAnim) udderAnim->setFloat("value", 0), udderAnim->setFloat("chargeValue", 0);
    if (rotRoot) rotRoot->setLocalRotation({});
    if (milkAnim) milkAnim->setInteger("state", 0);
}
void Stage::reset() {
    for (Udder& each : udder_) each.reset();
}
void Stage::setup() {
    for (Udder& each : udder_)
        if (each.milkRenderer_) each.milkRenderer_->materials(); // its own from here on
    reset();
}
void Stage::setCameraActive(bool isActive) {
    if (udderCamera_) udderCamera_->setEnabled(isActive);
}

static float smooth(float from, float to, float t) {
    t = clamp01(t);
    return from + (to - from) * t * t * (3 - 2 * t);
}

void Stage::update(float pull, float velocity, float angle, float flow, float progress) {
    if (targetIdx_ >= udder_.size()) return;
    const Udder& it = udder_[targetIdx_];
    if (it.udderAnim) it.udderAnim->setFloat("value", velocity), it.udderAnim->setFloat("pull", pull);
    if (it.posRoot) {
        engine::Vector3 at = it.posRoot->localPosition();
        at.z = smooth(it.posDef, it.posRange, pull);
        it.posRoot->setLocalPosition(at);
    }
    if (it.sclRoot) {
        const float width = smooth(it.sclDef, it.sclRange, velocity);
        it.sclRoot->setLocalScale({width, it.sclRoot->localScale().y, width});
    }
    if (it.rotRoot) it.rotRoot->setLocalAngles({-angle, 0, 0});
    if (it.milkRenderer_)
        for (const auto& material : it.milkRenderer_->materials())
            material->setTextureOffset(
                "_MainTex", {material->textureOffset("_MainTex").x, smooth(it.milkFull_, it.milkEmpty_, progress)});

    const int state = flow >= state4Sep_ ? 4 : flow >= state3Sep_ ? 3 : flow >= state2Sep_ ? 2 : flow >= state1Sep_;
    if (it.milkAnim) it.milkAnim->setInteger("state", state);
    if (std::exchange(preState_, state) != state && state > 0) Player::playSE("milk_se_00" + std::to_string(state + 1));
}

// --- set-up

void Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("addCoef_", addCoef_);
    f("subCoef_", subCoef_);
    f("scoreCoef_", scoreCoef_);
    f("goalScore_", goalScore_);
    f("milkCoef_", milkCoef_);
    f("pullAngleLimit_", pullAngleLimit_);
    f("dragPIC_", dragPIC_);
    f("cg_", cg_);
    f("uiCg_", uiCg_);
    f("stageTemplate_", stageTemplate_);
    f("timeBtn_", timeBtn_);
    f("pauseResumeBtn_", pauseResumeBtn_);
    f("pauseSkipBtn_", pauseSkipBtn_);
    f("timerNum_", timerNum_);
    f("remainingNum_", remainingNum_);
    f("resultQuota_", resultQuota_);
    f("resultTime_", resultTime_);
    f("anim_", anim_);
    f("pauseAnim_", pauseAnim_);
    f("resultName_", resultName_);
}

void Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    stage_ = dynamic_cast<Stage*>(makeStage(stageTemplate_));
    if (!stage_) return;
    stage_->setup();
    pauseResumeBtn_->onClick.add([this] { setPaused(false); });
    timeBtn_->onClick.add([this] { setPaused(true); });
    pauseSkipBtn_->onClick.add([this] {
        if (player_) player_->skip();
    });
    open(false);
    setEnableInput(false);
}

float* Body::parameter(const std::string& name) {
    const std::pair<const char*, float*> all[] = {{"addcoef", &addCoef_},     {"subcoef", &subCoef_},
                                                  {"scorecoef", &scoreCoef_}, {"goalscore", &goalScore_},
                                                  {"milkcoef", &milkCoef_},   {"time", &timeCounter_}};
    for (const auto& [known, value] : all)
        if (std::equal(name.begin(), name.end(), known, known + std::string_view(known).size(),
                       [](char a, char b) { return std::tolower(a) == b; }))
            return value;
    return nullptr;
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [this] { reset(); });
    binder.bindSA(BinderPrefix() + "open", [this] { open(true); });
    binder.bindSA(BinderPrefix() + "close", [this] { open(false); });
    binder.bindSA(BinderPrefix() + "setParam", [this](const ScrArg& name, const ScrArg& value) {
        float* parameter = this->parameter(name.Str().value_or(""));
        if (parameter && parameter != &timeCounter_) *parameter = value.F();
    });
    binder.bindSA(BinderPrefix() + "getParam", [this](const ScrArg& name) {
        const float* parameter = this->parameter(name.Str().value_or(""));
        return parameter ? ScrArg::ret(*parameter) : ScrArg::ret(0);
    });
    binder.bindSAE(BinderPrefix() + "play", [this] { return play(); });
    binder.bindSAE(BinderPrefix() + "result", [this](ScrArg name) { return result(name.Str().value_or("")); });
}

void Body::open(bool isOpen) {
    uiCg_->setAlpha(isOpen ? 1 : 0);
    if (stage_) stage_->setCameraActive(isOpen);
}

void Body::setIntaractable(bool isOn) {
    cg_->setInteractable(isOn);
    cg_->setTakesHits(isOn);
}

void Body::setPaused(bool isPaused) {
    timeBtn_->setControllable(!isPaused);
    pauseResumeBtn_->setControllable(isPaused);
    pauseSkipBtn_->setControllable(isPaused);
    isUpdate_ = !isPaused;
    pauseAnim_->setTrigger(isPaused ? "In" : "Hide");
}

// --- a play

void Body::reset() {
    velocity_ = preVelocity_ = btmVelocity_ = score_ = timeCounter_ = 0;
    isInteract_ = false;
    told_ = 0;
    remainingNum_->setValue(goalScore_);
    timerNum_->setValue(0);
    anim_->setInteger("Status", 0);
}

Routine Body::play() {
    fInput_.reset();
    setEnableInput(true);
    setIntaractable(true);
    reset();
    isInteract_ = isStandby_ = true;
    playVoiceCountDown_ = 3;
    anim_->setInteger("Status", 1);
    while (score_ < goalScore_) co_await engine::nextFrame();
    anim_->setInteger("Status", 2);
    Player::playSE("milk_jingle_001");
    isInteract_ = false;
    setEnableInput(false);
    fInput_.reset();
}

Routine Body::result(std::string name) {
    resultName_->setText(name);
    resultQuota_->setValue(goalScore_);
    resultTime_->setValue(timeCounter_);
    setEnableInput(true);
    anim_->setInteger("Status", 3);
    do {
        co_await engine::nextFrame();
        fInput_.update(dragPIC_->IsPointerInside());
    } while (!isNextTapped() && !(fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap));
    setEnableInput(false);
}

Body::Pull Body::pull() {
    if (!isInteract_) return {};
    const bool isInside = dragPIC_->IsPointerInside();
    fInput_.update(isInside);
    if (!isInside) fInput_.reset();
    if (!isInside || !fInput_.IsLastDragged) return {};
    const auto& drag = fInput_.LastDraggedParam;
    if (drag.isFirst) Player::playSE("milk_se_001");
    if (std::exchange(isStandby_, false)) anim_->setInteger("Status", 0);
    const engine::Vector2 way = wayOf(drag);
    return {way.y > 0 ? std::min(way.x * way.x + way.y * way.y, 1.f) : 0, -way.x, true};
}

void Body::countTime(float dt) {
    if (!isInteract_) return;
    timeCounter_ += dt;
    playVoiceCountDown_ -= dt;
    if (playVoiceCountDown_ > 0) return;
    playVoiceCountDown_ = engine::Random::range(3.f, 6.f);
    const bool isOther = int(std::fmod(playVoiceCountDown_ + timeCounter_, 2.f)) == 1;
    Player::playSE(isOther ? "milk_voice_koyu_005" : "milk_voice_koyu_004");
}

void Body::eachUpdate() {
    if (!isUpdate_) {
        if (isBackTapped()) setPaused(false);
        return;
    }
    const float dt = engine::Time::delta();
    const Pull now = pull();
    if (isStandby_ || !stage_) return;
    countTime(dt);
    milk(now, dt);
    remainingNum_->setValue(goalScore_ - score_);
    timerNum_->setValue(timeCounter_);
}

// Score comes while the velocity climbs above where its present rise began.
void Body::milk(const Pull& pull, float dt) {
    const float change = (pull.strength * addCoef_ + subCoef_) * dt;
    velocity_ = clamp01(velocity_ + change);
    if (velocity_ <= preVelocity_) btmVelocity_ = preVelocity_;
    const float rise = velocity_ > preVelocity_ ? clamp01(velocity_ - btmVelocity_) : 0;
    score_ = std::clamp(score_ + rise * scoreCoef_ * dt, 0.f, std::max(goalScore_, 0.f));

    pullAngle_ += pull.aside * addCoef_ * dt;
    if (pull.isDragged) {
        pullVel_ = clamp01(pullVel_ + change);
    } else {
        pullAngle_ *= 0.9f;
        pullVel_ = 0;
    }
    pullAngle_ = std::clamp(std::remainder(pullAngle_, 360.f), -pullAngleLimit_ / 2, pullAngleLimit_ / 2);
    const float progress = goalScore_ > 0 ? score_ / goalScore_ : 0;
    stage_->update(pullVel_, velocity_, pullAngle_, rise * milkCoef_ * dt, progress);
    tellProgress(progress);
    preVelocity_ = velocity_;
}

// At each fifth of the goal; a jump over several tells only the last.
void Body::tellProgress(float progress) {
    const int fifths = std::min(int(progress * 5 + 1e-4f), 4);
    if (fifths <= told_) return;
    told_ = fifths;
    Player::playSE("milk_se_00" + std::to_string(fifths + 5));
}

}

}
