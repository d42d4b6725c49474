#include "screens/minigames/golf/Course.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/TrailRenderer.h"
#include "math/Statics.h"
#include "scenario/ScenarioPlayer.h"
#include <cmath>

COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::Ball)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::Stage)

namespace Scenario::MiniGame::TapAction::DrivingContest {

using engine::Object, engine::Quaternion, engine::Vector3;

constexpr float Radians = 0.017453292f, Gravity = -9.80665f;

// --- the ball

void Ball::fields(engine::Fields& f) {
    f("ballTemplateList_", ballTemplateList_);
    f("tr_", tr_);
}

void Ball::Effect::reset() {
    if (trail) trail->clear();
    if (body) body->setActive(false);
}

void Ball::setup(std::function<bool()> isPoase, Vector3 cameraPos, float cameraFar, Lost onLostPos) {
    isPoase_ = std::move(isPoase);
    cameraPos_ = cameraPos;
    cameraFar_ = cameraFar;
    onLostPos_ = std::move(onLostPos);
    for (Object* look : ballTemplateList_) {
        Object* body = look ? engine::instantiate(look, transform()) : nullptr;
        effectList_.push_back({body, body ? body->getInChildren<engine::TrailRenderer>() : nullptr});
    }
    reset();
}

void Ball::reset() {
    lifeTime_ = 0;
    if (tr_) tr_->clear();
    transform()->setPosition(poolPos_);
    transform()->setRotation(Quaternion::identity());
    for (Effect& effect : effectList_) effect.reset();
}

void Ball::launch(Vector3 from, const Launch& how) {
    transform()->setLocal(from, Quaternion::identity(), transform()->localScale());
    launchPos_ = lastPos_ = from;
    how_ = how;
    lifeTime_ = how.lifeTime;
    timeCount_ = 0;
    if (tr_) tr_->clear();
    for (int i = 0; i < int(effectList_.size()); ++i)
        if (Object* body = effectList_[size_t(i)].body) body->setActive(i == how.effectType);
}

Vector3 Ball::offset(const Launch& how, float t) {
    if (t <= 0) return {};
    const float up = how.angles.x * Radians, side = how.angles.y * Radians;
    const float way = PMath::Statics::calcRateIntegralByHalfLife(how.drag, t);
    const float ahead = how.speed * std::cos(up) * way, wind = how.windPower * (t - way);
    return {ahead * std::sin(side) + wind * std::sin(how.windDirection),
            how.speed * std::sin(up) * t + 0.5f * Gravity * t * t,
            ahead * std::cos(side) + wind * std::cos(how.windDirection)};
}

void Ball::eachFixedUpdate() {
    if (!isFlying()) return;
    const Vector3 next = launchPos_ + offset(how_, timeCount_);
    transform()->setRotation(Quaternion::look(next - transform()->position()));
    transform()->setLocalPosition(next);
    timeCount_ += engine::Time::fixedDelta();
}

void Ball::eachUpdate() {
    if (!isFlying()) return;
    lifeTime_ -= Timer::Statics::fixedDeltaT(2, false);
    const Vector3 at = transform()->position();
    if (lifeTime_ > 0 && (at - cameraPos_).length() < cameraFar_) return;
    lastPos_ = at;
    if (onLostPos_) onLostPos_(at);
    reset();
}

// --- the stage

void Stage::fields(engine::Fields& f) {
    NodeManager::fields(f);
    f("teeTemplate_", teeTemplate_);
    f("ballTemplate_", ballTemplate_);
    f("launchEffectTemplateList_", launchEffectTemplateList_);
    f("camera_", camera_);
    f("launcher_", launcher_);
    f("ball_", ball_);
    f("groundObj_", groundObj_);
}

void Stage::setup(std::function<bool()> isPoase, Ball::Lost onLostPos) {
    ball_->setup(std::move(isPoase), camera_->transform()->position(), camera_->farPlane(), std::move(onLostPos));
    for (Object* look : launchEffectTemplateList_) {
        launchEffectList_.emplace_back(look ? engine::instantiate(look, launcher_->transform()) : nullptr);
        if (Object* made = launchEffectList_.back()) made->setActive(false);
    }
    const auto put = [this](Object* look, const char* node) -> Object* {
        Object* place = look ? ScenarioPlayer::leafOf(find(node)) : nullptr;
        return place ? engine::instantiate(look, place->transform()) : nullptr;
    };
    teeObj_ = put(teeTemplate_, "obj0");
    ballObj_ = put(ballTemplate_, "obj1");
    reset();
}

void Stage::delete_() {
    for (auto* each : {&groundObj_, &teeObj_, &ballObj_})
        if (*each) engine::destroy(std::exchange(*each, nullptr));
}
void Stage::reset() {
    for (Object* effect : launchEffectList_)
        if (effect) effect->setActive(false);
    ball_->reset();
}

void Stage::launch(const Launch& how) {
    if (how.effectType >= 0 && how.effectType < int(launchEffectList_.size()))
        if (Object* effect = launchEffectList_[size_t(how.effectType)]) effect->setActive(true);
    ball_->launch(LaunchPos(), how);
}
void Stage::setBallVisible(bool isVisible) {
    if (ballObj_) ballObj_->setActive(isVisible);
}

Vector3 Stage::LaunchPos() const { return launcher_->transform()->localPosition(); }
float Stage::getLastBallLength() const {
    const Vector3 way = ball_->LastPos() - LaunchPos();
    return std::hypot(way.x, way.z);
}

}
