#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

// Something to celebrate, in front of the page until the player taps it or presses the back key.
class OneShotUIFx : public ComponentEx {
public:
    static OneShotUIFx* show(const engine::Ref<OneShotUIFx>& prefab, std::function<void()> onComplete);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void _AnimEv_EndFx();

    engine::Ref<engine::Animator> mainAnim_; // goes when "Visible" is off, and then tells that it has ended
    engine::Ref<::UI::UIGraphicPointerInsideChecker> mainPIC_;
    InputSystem::FingerInput fingerInput_{false};
    engine::Ref<InputSystem::SystemButtonListener> backKey_;
    std::function<void()> onComplete_;
};

}
