/*
 * Lets EffectBody move the mark, then restores its turn and scale and points it at the stage
 * camera.
 */
#include "scenario/view/EmotionAttitudeControl.h"
#include "scenario/stage/TheaterStage.h"

namespace Scenario {

COMPONENT(EmotionAttitudeControl)

void EmotionAttitudeControl::fields(engine::Fields& f) {
    EffectBody::fields(f);
    f("target_", target_);
}

engine::Stream<engine::Unit> EmotionAttitudeControl::playOneShotAsObservable(float seconds) {
    if (target_) target_->setActive(false);
    return EffectBody::playOneShotAsObservable(seconds);
}

void EmotionAttitudeControl::update(float dt) {
    // Read before the base update, which may change it; without a camera this is the turn that
    // stays.
    const engine::Quaternion turn = transform()->rotation();
    EffectBody::update(dt);
    if (!Parent()) return;
    transform()->setRotation(turn);
    transform()->setLocalScale(LocalScale());
    const auto* camera = stage_ ? stage_->cameraCtrl() : nullptr;
    if (!camera) return;
    transform()->lookAt(camera->transform()->position());
    // Comes after lookAt, so the mark is never shown with the turn it had before.
    if (object()->isActive() && target_) target_->setActive(true);
}

}
