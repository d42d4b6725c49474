#pragma once
#include "engine/widgets/Button.h"

namespace UI {

class UITextEx;

// The button of every screen: with a sound, a particle, a label, and events for the start of a press and for taps while
// it is disabled. Only the first finger and the mouse count, unless it takes more.
class UIButtonEx : public engine::Button {
public:
    enum class TappedParticleMode { None, Normal, Custom };
    enum class ParticleType { Default, Back }; // of the particles that all buttons share

    UIButtonEx();

    engine::Listeners<> OnClickDisabled, OnPressedBegin;
    bool isEnableMultiTap = false;

    engine::RectTransform* rectTransform() const;
    bool IsHolded() const { return isPressed(); }
    bool IsControllable() const { return isControllable_; } // else all pointers are ignored, and the look stays
    void setControllable(bool controllable) { isControllable_ = controllable; }
    void setTappedParticle(ParticleType type);
    void setTappedParticle(engine::Component* particle); // a template; null: none
    void setTappedSE(const std::string& id) { tappedSE_ = id; }
    void setLabel(const std::string& text);

    virtual const std::string& TappedSE() const { return tappedSE_; } // empty: silent
    virtual void forcePress();                                        // without the particle
    virtual void forcePress(engine::Vector2 screenPos);
    virtual void pressReset(); // drops a press in progress
    virtual bool checkPointerClickIsEnable(const engine::PointerEvent& event) const;

    void pointerDown(engine::PointerEvent& event) override;
    void pointerUp(engine::PointerEvent& event) override;
    void pointerExit(engine::PointerEvent& event) override;
    void pointerClick(engine::PointerEvent& event) override;
    void submit(engine::PointerEvent&) override {}
    void fields(engine::Fields& f) override;

protected:
    void pressAt(engine::Vector2 screenPos, bool playParticle);

    TappedParticleMode tappedParticleMode_ = TappedParticleMode::Normal;
    ParticleType tappedParticleType_ = ParticleType::Default;
    engine::Ref<engine::Component> tappedParticleSystem_;
    std::string tappedSE_;

private:
    engine::Ref<UITextEx> label_;
    bool isControllable_ = true;
};
ENUM_NAMES(UIButtonEx::TappedParticleMode, {"None", 0}, {"Normal", 1}, {"Custom", 2})
ENUM_NAMES(UIButtonEx::ParticleType, {"Default", 0}, {"Back", 1})

}
