/*
 * Shows a barrier when it is hit: lit for the stay time, then dissolving over the display time,
 * then dark. A small state machine drives it: onBarrier sends it signals, and update gives it the
 * frames in which it advances the effects and counts down. setup starts the machine, and only if
 * there is a barrier effect; without one the other calls do nothing.
 */
#include "battle/control/BarrierEffectCtrl.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBody.h"

namespace UnitCtrl {

using engine::Vector3;
using StateMachineBase::FSMBase;
using BarrierCall = BarrierEffectCtrl::BarrierCtrlSignal;
using Signal = FSMBase::Signal;

BarrierEffectCtrl::~BarrierEffectCtrl() = default;

void BarrierEffectCtrl::setup(Common::EffectBody* barrierEffect, Common::EffectBody* hitEffect, Times times,
                              float minimumScale) {
    barrierEffect_ = barrierEffect;
    hitEffect_ = hitEffect;
    times_ = times;
    minimumScale_ = minimumScale;
    if (!barrierEffect) return;
    // x stands for all three axes, as setScaleRatio scales them alike.
    defaultScale_ = barrierEffect->transform()->localScale().x;
    for (auto* renderer : barrierEffect->object()->getAllInChildren<engine::Renderer>(true)) {
        const engine::Material* material = renderer->sharedMaterial();
        // The cutoff the material comes with is kept as the full value, since setCutoffRatio
        // writes over it later.
        if (material)
            cutoffPropertys_.push_back({renderer, material->number("_Cutoff"), material->hasProperty("_AlphaValue")});
    }
    state_.transition(FSMBase::state<&BarrierEffectCtrl::initState>(this));
}

void BarrierEffectCtrl::onBarrier(float scaleRatio) {
    // Just the sign of the ratio counts here: above 0 is a hit, anything else turns the barrier
    // off. The size is set by setScaleRatio.
    if (barrierEffect_) state_.call(scaleRatio > 0 ? BarrierCall::ON_BARRIER : BarrierCall::OFF_BARRIER);
}

void BarrierEffectCtrl::update() {
    if (!barrierEffect_) return;
    // Counted down in each state, dark ones too, so the hit effect's pause goes on when the
    // barrier has gone out.
    hitEffCounter_ = std::max(0.f, hitEffCounter_ - Common::AppTime::DeltaTime());
    state_.update();
}

void BarrierEffectCtrl::Dispose() {
    for (auto* effect : {&barrierEffect_, &hitEffect_})
        if (*effect) engine::destroy((*effect)->object());
    barrierEffect_ = hitEffect_ = nullptr;
    cutoffPropertys_.clear();
}

// --- dark, lit, and dissolving

void BarrierEffectCtrl::stop() {
    barrierEffect_->stop();
    if (hitEffect_) hitEffect_->stop();
}

void BarrierEffectCtrl::advance() {
    const float dt = Common::AppTime::DeltaTime();
    barrierEffect_->update(dt);
    if (hitEffect_) hitEffect_->update(dt);
    counter_ -= dt;
}

// From the minimum to the default scale: 0.2 and 1 at ratio 0.5 give 0.6. The ratio isn't clamped,
// unlike those of cutoff and alpha.
void BarrierEffectCtrl::setScaleRatio(float ratio) {
    if (barrierEffect_)
        barrierEffect_->transform()->setLocalScale(Vector3::one() *
                                                   (minimumScale_ + (defaultScale_ - minimumScale_) * ratio));
}
void BarrierEffectCtrl::setCutoffRatio(float ratio) {
    for (const ShaderProperty& property : cutoffPropertys_)
        if (property.renderer)
            property.renderer->material()->setNumber("_Cutoff", engine::clamp01(ratio) * property.defaultCutoff);
}
void BarrierEffectCtrl::setAlphaRatio(float ratio) {
    for (const ShaderProperty& property : cutoffPropertys_)
        if (property.renderer && property.hasAlpha)
            property.renderer->material()->setNumber("_AlphaValue", engine::clamp01(ratio));
}

// Run on entry and again with each hit while lit, so a hit starts the stay time anew. The hit
// effect restarts at most once in 0.25 s, or a burst of hits would keep throwing it back to its
// first frame.
void BarrierEffectCtrl::light() {
    setAlphaRatio(DEFAULT_ALPHA_VALUE);
    setCutoffRatio(1);
    barrierEffect_->play();
    if (hitEffCounter_ <= 0 && hitEffect_) {
        hitEffCounter_ = 0.25f;
        hitEffect_->stop();
        hitEffect_->play();
    }
    counter_ = times_.stay;
    // With no stay time it goes straight on to dissolve.
    if (times_.stay <= 0) state_.transition(FSMBase::state<&BarrierEffectCtrl::fadeState>(this));
}

int BarrierEffectCtrl::initState(int signal) {
    if (signal == Signal::ENTER) {
        stop();
        state_.transition(FSMBase::state<&BarrierEffectCtrl::mainState>(this));
    }
    return 0;
}

int BarrierEffectCtrl::mainState(int signal) {
    if (signal == BarrierCall::ON_BARRIER) state_.transition(FSMBase::state<&BarrierEffectCtrl::stayState>(this));
    return 0;
}

int BarrierEffectCtrl::stayState(int signal) {
    if (signal == Signal::ENTER || signal == BarrierCall::ON_BARRIER || signal == BarrierCall::RESET_PARAM) {
        light();
    } else if (signal == Signal::EXECUTE) {
        advance();
        // The share of the stay time that is over: with 2 s and 0.5 s left it is 0.75, so alpha is
        // three quarters of the way from DEFAULT_ALPHA_VALUE to 1. The last frame may overshoot,
        // which setAlphaRatio clamps.
        const float lit = times_.stay != 0 ? 1 - counter_ / times_.stay : 1;
        setAlphaRatio(DEFAULT_ALPHA_VALUE + lit * (1 - DEFAULT_ALPHA_VALUE));
        if (counter_ <= 0) state_.call(BarrierCall::FADE_BARRIER);
    } else if (signal == BarrierCall::FADE_BARRIER) {
        state_.transition(FSMBase::state<&BarrierEffectCtrl::fadeState>(this));
    } else if (signal == BarrierCall::OFF_BARRIER) {
        // This state does nothing on EXIT, so it has to stop the effects itself before it goes
        // dark.
        stop();
        state_.transition(FSMBase::state<&BarrierEffectCtrl::mainState>(this));
    }
    return 0;
}

int BarrierEffectCtrl::fadeState(int signal) {
    if (signal == Signal::ENTER) {
        counter_ = times_.display;
    } else if (signal == Signal::EXECUTE) {
        advance();
        // Falls from the default cutoff to 0 as the time runs out: a default of 0.4 is at 0.2
        // halfway. A display time of 0 is left out, as it would divide by zero.
        if (times_.display != 0) setCutoffRatio(counter_ / times_.display);
        if (counter_ <= 0) state_.call(BarrierCall::OFF_BARRIER);
    } else if (signal == Signal::EXIT) {
        // Covers both ways out. After a new hit stayState plays the barrier again from light(),
        // which also brings the cutoff back to full.
        stop();
    } else if (signal == BarrierCall::ON_BARRIER) {
        state_.transition(FSMBase::state<&BarrierEffectCtrl::stayState>(this));
    } else if (signal == BarrierCall::OFF_BARRIER) {
        state_.transition(FSMBase::state<&BarrierEffectCtrl::mainState>(this));
    }
    return 0;
}

}
