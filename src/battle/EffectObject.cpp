/*
 * Passes plays and the frame step on to one operator, and holds back at most one delayed play
 * until update() has added up its time.
 */
#include "battle/EffectObject.h"
#include "engine/Object.h"

COMPONENT(EffectObject)

void EffectObject::fields(engine::Fields& f) { f("operator_", operator_); }

bool EffectObject::play(int id, int layerIndex, Callback callback) {
    operator_->AnimationSpeed(1); // it may come in the middle of `toEnd`
    return operator_->play(id, layerIndex, std::move(callback));
}

bool EffectObject::play(int id, int layerIndex, float delay, Callback callback) {
    if (delayed_) return false;
    delayed_ = {id, layerIndex, delay, std::move(callback)};
    delayTimeCount_ = 0;
    return true;
}

void EffectObject::toEnd(int id, int layerIndex) {
    operator_->AnimationSpeed(10000);
    operator_->play(id, layerIndex, [this] { operator_->AnimationSpeed(1); });
}

void EffectObject::update(float dt) {
    // Time adds up only while a play waits. With a delay of 0 it starts in the next update, before
    // the operator is moved in that same frame.
    if (delayed_ && (delayTimeCount_ += dt) >= delayed_->delay) {
        Delayed now = std::move(*std::exchange(delayed_, std::nullopt));
        play(now.id, now.layerIndex, std::move(now.callback));
    }
    operator_->update(dt);
}

bool EffectObject::IsRunning() const { return operator_->IsRunning() || delayed_; }
