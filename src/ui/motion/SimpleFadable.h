#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Animator;
class CanvasGroup;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}

namespace Common::UI {

// A panel that an animator shows and hides. The back key, or a tap beside it, asks its owner to close it.
class SimpleFadable : public ComponentEx {
public:
    static constexpr float COLI_DELAY = 0.5f; // until it can be pressed, and what lies behind when it goes

    void setup(bool visible, std::function<void()> onBackTapped);
    bool show(); // false: it is so already
    bool hide();
    void update(float dt); // each frame, by its owner
    bool Visible() const { return visible_; }
    bool IsCompletelyHidden() const;

    void fields(engine::Fields& f) override;

private:
    void change(bool visible);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<engine::CanvasGroup> frontCG_, backCG_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnLsn_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> backPIC_;
    bool visible_ = false;
    float timeCnt_ = 0;
    std::function<void()> onBackTapped_;
    InputSystem::FingerInput fingerInput_{false};
};

}
