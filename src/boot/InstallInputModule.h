#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace UI {
class UIGraphicPointerInsideChecker;
}

// Leafs through pages: by a tap on the left or the right half of the screen, or by a swipe. Rests after each turn.
class InstallInputModule : public ComponentEx {
public:
    using Action = std::function<void()>;
    void registActionToLeft(Action action) { toLeft_.push_back(std::move(action)); }
    void registActionToRight(Action action) { toRight_.push_back(std::move(action)); }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr float SWIPE_LENGTH = 200; // pixels
    void turn(const std::vector<Action>& actions);

    engine::Ref<UI::UIGraphicPointerInsideChecker> checker_;
    InputSystem::FingerInput input_{false};
    std::vector<Action> toLeft_, toRight_;
    bool inputFlag_ = true;
    float autoFlagTime_ = 0.5f;
    float timeCnt_ = 0;
    engine::Vector2 dragStartPos_;
};
