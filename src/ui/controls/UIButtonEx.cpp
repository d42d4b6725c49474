/*
 * Filters pointer events before they reach the base button and turns an accepted tap into
 * particle, sound and onClick, in that order. pointerDown, pointerExit and pointerClick ask
 * checkPointerClickIsEnable, and both real clicks and forcePress end in pressAt, which decides
 * between onClick and OnClickDisabled. Subclasses change the sound or the filter by overriding
 * TappedSE and checkPointerClickIsEnable.
 */
#include "ui/controls/UIButtonEx.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"
#include "engine/widgets/EventSystem.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "gfx/effects/ParticleSystemEx.h"
#include "sound/Player.h"
#include "ui/text/UITextEx.h"

namespace UI {

COMPONENT(UIButtonEx)

UIButtonEx::UIButtonEx() = default;

void UIButtonEx::fields(engine::Fields& f) {
    Button::fields(f);
    f("tappedParticleMode_", tappedParticleMode_);
    f("tappedParticleType_", tappedParticleType_);
    f("tappedParticleSystem_", tappedParticleSystem_);
    f("tappedSE_", tappedSE_);
    f("label_", label_);
    f("isEnableMultiTap", isEnableMultiTap);
}

engine::RectTransform* UIButtonEx::rectTransform() const { return object()->rect(); }

void UIButtonEx::setTappedParticle(ParticleType type) {
    tappedParticleMode_ = TappedParticleMode::Normal;
    tappedParticleType_ = type;
    tappedParticleSystem_ = nullptr;
}

void UIButtonEx::setLabel(const std::string& text) {
    if (label_)
        label_->setText(text);
    else
        Diagnostics::Error::warn("");
}

bool UIButtonEx::checkPointerClickIsEnable(const engine::PointerEvent& event) const {
    if (!isControllable_) return false;
    // Ids above 0 are taken as further fingers, so 0 and negative ids pass: with id 1 the press
    // counts only if isEnableMultiTap is set.
    if (!isEnableMultiTap && event.id > 0) return false;
    return event.button == engine::PointerButton::Left && isActiveAndEnabled();
}

void UIButtonEx::pointerDown(engine::PointerEvent& event) {
    if (!checkPointerClickIsEnable(event)) return;
    // Told before the base handles the press, and not at all while disabled.
    if (isInteractable()) OnPressedBegin();
    Button::pointerDown(event);
}

void UIButtonEx::pointerUp(engine::PointerEvent& event) {
    // Only isControllable_ is asked here, so a button disabled in mid-press still passes the
    // release on to the base.
    if (isControllable_) Button::pointerUp(event);
}

void UIButtonEx::pointerExit(engine::PointerEvent& event) {
    Button::pointerExit(event);
    if (checkPointerClickIsEnable(event) && isInteractable()) transition(State::Normal, true);
}

void UIButtonEx::pointerClick(engine::PointerEvent& event) {
    if (checkPointerClickIsEnable(event)) pressAt(event.position, true);
}

void UIButtonEx::setTappedParticle(engine::Component* particle) {
    // pressAt casts it to Fx::ParticleSystemEx, so a component of another type arrives at the
    // manager as null.
    tappedParticleMode_ = particle ? TappedParticleMode::Custom : TappedParticleMode::None;
    tappedParticleSystem_ = particle;
}

void UIButtonEx::pressAt(engine::Vector2 screenPos, bool playParticle) {
    if (!isActiveAndEnabled()) return;
    // A disabled button ends here: neither particle nor sound, just its own event.
    if (!isInteractable()) return OnClickDisabled();
    using Particles = Fx::ButtonParticleManager;
    if (playParticle && tappedParticleMode_ == TappedParticleMode::Normal)
        Particles::tryPlay(Particles::Type(tappedParticleType_), screenPos);
    if (playParticle && tappedParticleMode_ == TappedParticleMode::Custom)
        Particles::tryPlay(dynamic_cast<Fx::ParticleSystemEx*>(tappedParticleSystem_.get()), screenPos);
    if (!TappedSE().empty()) Sound::Player::playSE(TappedSE());
    onClick();
}

void UIButtonEx::forcePress() { pressAt({0, 0}, false); }
void UIButtonEx::forcePress(engine::Vector2 screenPos) { pressAt(screenPos, true); }

void UIButtonEx::pressReset() {
    setEnabled(false);
    if (auto* system = engine::EventSystem::current()) system->reset();
    setEnabled(true);
}

}
