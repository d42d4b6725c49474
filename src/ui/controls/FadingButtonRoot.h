#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace UI {
class UIButtonEx;
}

namespace Common::PageLayout {

// A button that slides in and out. It can be pressed until it goes.
class FadingButtonRoot : public FadeIORootBase {
public:
    bool Visible = false;
    ::UI::UIButtonEx* Body() const { return button_; }
    void show(std::function<void()> onTapped, bool isImmediate, bool fadeDirection, float chargeRate);
    void reshow(bool isImmediate, bool fadeDirection, float chargeRate);
    void hide(bool isImmediate, bool fadeDirSign, float chargeRate);

    void created() override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return 210; }
    float FadeOutLength() const override { return 210; }
    float FadeInTimeLength() const override { return 0.31f; }
    float FadeOutTimeLength() const override { return 0.39f; }
    engine::Vector2 FadeDirection() const override { return fadingDir_; }
    bool UseMask() const override { return false; }
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Vector2 fadingDir_{1, 0};
    std::function<void()> onTapped_;
};

}
