#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Sprite;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UIImageEx;
}

namespace Common::UI {

// Counts one step when it is pressed, and on and on, ever faster, while it is held.
class CountUpButton : public ComponentEx {
public:
    static constexpr float PRESSED_SCALE = 0.8f, PRESSED_FADEOUT_TIMELENGTH = 0.38f;
    static constexpr float PRESSING_SPRINT_MAX_TIMELENGTH = 1.7f, PRESSING_SPRINT_MAX_SPD = 50; // steps a second
    using Requires = engine::Needs<::UI::UIGraphicPointerInsideChecker>;

    std::function<void()> onProcess;
    std::string processSeName = "common_slider_tick"; // empty: silent
    std::function<bool()> updateIntera;               // asked each frame, when there is one

    void setIsInteractive(bool isInteractive);
    static void setScale(::UI::UIImageEx* img, float scale); // a mirrored one stays mirrored
    void callProcess();
    bool IsPressedLast() const { return isPressedLast_; }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void initialize();
    void press();
    void release();

    engine::Ref<::UI::UIImageEx> img_;
    engine::Ref<engine::Sprite> normalSprite_, pressedSprite_, disabledSprite_;
    bool interactive_ = true;
    InputSystem::FingerInput fingerInput_{false};
    engine::Ref<::UI::UIGraphicPointerInsideChecker> pic_;
    engine::Ref<::UI::UIImageEx> subImg_; // the pressed look, which fades after the release
    bool isPressedLast_ = false, isInitialized_ = false, isDisableSe_ = false;
    float timecount_ = 0, lastSprintPressTime_ = 0; // since the last press or release
    std::string disableSeName_ = "button_disable";
};

}
