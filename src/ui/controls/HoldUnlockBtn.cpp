#include "ui/controls/HoldUnlockBtn.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "gfx/effects/ParticleSystemEx.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/FingerInput.h"
#include "ui/shapes/Circle.h"

namespace Common::UI::HoldUnlockBtn {

COMPONENT(Body)
COMPONENT(Handler)
COMPONENT(HeaderBody)
COMPONENT(HeaderRoot)

void Body::fields(engine::Fields& f) { f("button_", button_); }

void Handler::fields(engine::Fields& f) {
    f("bodyPrefab_", bodyPrefab_);
    f("submitPtclMode_", look_.submitPtclMode);
    f("submitPtclType_", look_.submitPtclType);
    f("submitPtclSystem_", look_.submitPtclSystem);
    f("submitSE_", look_.submitSE);
}

void HeaderBody::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel on; Complete");
    f("gaugeCircle_", gaugeCircle_);
}

void HeaderRoot::fields(engine::Fields& f) { f("hBodyPrefab_", hBodyPrefab_); }

// --- the button

void Handler::setup(std::function<void()> onSubmit) {
    body_ = engine::instantiate(bodyPrefab_, rectTransform());
    body_->setup(std::move(onSubmit), look_);
}

void Body::setup(std::function<void()> onSubmit, const SubmitLook& look) {
    look_ = look;
    onSubmit_ = std::move(onSubmit);
    button_->OnPressedBegin.add([this] {
        hldTCnt_ = 0;
        isHolded_ = true;
    });
    registered_ = HeaderRoot::Instance();
    registered_->add(this);
}

void Body::destroyed() {
    if (registered_) registered_->remove(this);
}

std::optional<float> Body::ChargingRate() const {
    return isHolded_ ? std::optional(std::min(hldTCnt_ / MAX_HOLD_TIME_LENGTH, 1.f)) : std::nullopt;
}
bool Body::Interactable() const { return button_->interactableFlag(); }
void Body::Interactable(bool on) { button_->setInteractable(on); }

void Body::update(float dt) {
    if (!isHolded_) return;
    lastPtrScPos_ = InputSystem::FingerInput::getPointerPosGlobal().value_or(lastPtrScPos_);
    isHolded_ = button_->IsHolded();
    if (!isHolded_) return;
    hldTCnt_ += dt;
    if (hldTCnt_ >= MAX_HOLD_TIME_LENGTH) submit();
}

void Body::submit() {
    button_->pressReset(); // so that the finger's release is no tap
    isHolded_ = false;
    using Particles = Fx::ButtonParticleManager;
    if (look_.submitPtclMode == SubmitPtclMode::Normal)
        Particles::tryPlay(Particles::Type(look_.submitPtclType), lastPtrScPos_);
    else if (look_.submitPtclMode == SubmitPtclMode::Custom)
        Particles::tryPlay(look_.submitPtclSystem.get(), lastPtrScPos_);
    if (!look_.submitSE.empty()) Sound::Player::playSE(look_.submitSE);
    if (auto act = onSubmit_) act();
}

// --- the gauge

void HeaderBody::update(float) {
    gaugeCircle_->AglMax(chargeRate);
    mainAnim_->setFlag("Visible", visible);
    if (!mainAnim_->current(0).is("Hidden")) return;
    const auto told = std::move(onDestroy_);
    engine::destroyNow(object());
    if (told) told();
}

void HeaderBody::playCompAnim() {
    mainAnim_->play("Complete", 0, 0);
    mainAnim_->setFlag("Visible", false);
    visible = false;
}

// --- what drives both

void HeaderRoot::add(Body* body) { bodies_.emplace_back(body); }
void HeaderRoot::remove(Body* body) { std::erase(bodies_, body); }

void HeaderRoot::destroyed() {
    if (instance_g.get() == this) instance_g = nullptr;
}

HeaderBody* HeaderRoot::getBody() {
    if (!hBody_) {
        hBody_ = engine::instantiate(hBodyPrefab_, rectTransform());
        hBody_->setup([this] { hBody_ = nullptr; });
    }
    return hBody_.get();
}

void HeaderRoot::eachUpdate() {
    const engine::Ref<HeaderRoot> self(this); // what a hold unlocks may close the page
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    std::optional<float> fullest;
    for (const engine::Ref<Body>& body : std::vector(bodies_)) {
        if (!body) continue;
        body->update(dt);
        if (!self) return;
        if (const auto rate = body ? body->ChargingRate() : std::nullopt)
            fullest = std::max(fullest.value_or(0), *rate);
    }
    if (fullest) getBody();
    chargeRate_ = fullest ? *fullest : std::max(0.f, chargeRate_ - DISCHARGE_SPD * dt);
    if (!hBody_) return;
    hBody_->visible = fullest.has_value();
    hBody_->chargeRate = chargeRate_;
    hBody_->update(dt);
}

}
