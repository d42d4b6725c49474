#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace Sub::UI {
class ImageVisibleScaleFader;
}

// A menu within a page: several bodies, one at a time, over one background.
namespace Common::PageLayout::InPageSubMenu {

// Shows itself with `showCore`, once the root has made it the current one.
class BodyBase : public FadeIORootBase {
public:
    virtual void hide(bool isImmediate, bool fadeDirSign) { hideCore(isImmediate, fadeDirSign, 0); }

protected:
    float FadeInLength() const override { return 80; }
    float FadeOutLength() const override { return 60; }
    float FadeInTimeLength() const override { return 0.25f; }
    float FadeOutTimeLength() const override { return 0.18f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return true; }
    bool DestroyWhenHidden() const override { return false; }
};

class RootBase : public ComponentEx {
public:
    bool Visible = false;
    virtual void hide(bool isImmediate); // the body stays the current one
    bool IsCompletelyHidden() const;

    void fields(engine::Fields& f) override;

protected:
    virtual std::vector<BodyBase*> Bodies() = 0; // all of the menu
    void setupCore();                            // once, before anything is shown
    void showCore(BodyBase* newBody, bool isImmediate);

private:
    engine::Ref<Sub::UI::ImageVisibleScaleFader> bgFader_;
    engine::Ref<BodyBase> currentBody_;
    bool isInitialized_ = false;
};

}
