/*
 * Declares the skill display and the button for the panes, both driven from outside. Root is told
 * the selected gear and passes it to its two panels, which take their fade settings from it.
 * PlaneVisBtn needs a steady update(), because its waits are counted there.
 */
#pragma once
#include "base/Hash.h"
#include "ui/motion/FadeIORootBase.h"

namespace Common {
namespace PageLayout {
class SimpleFadeIORoot;
}
namespace UI {
class RichLoopAnim;
class TwoStateBtn;
}
}
namespace UI {
class UITextEx;
}

namespace Pages::Frame::Hanger {

// What the skill of the gear does that is chosen.
namespace SkillView {

// fITLen and fOTLen are the durations, the other two the lengths of the movement.
struct Fades {
    float fILen = 50, fOLen = 50, fITLen = 0.5f, fOTLen = 0.5f;
};

class Panel : public ::Common::PageLayout::FadeIORootBase {
public:
    void setup(const Fades& fades); // hidden
    void show(base::Hash skill);
    void hide();
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return fades_.fILen; }
    float FadeOutLength() const override { return fades_.fOLen; }
    float FadeInTimeLength() const override { return fades_.fITLen; }
    float FadeOutTimeLength() const override { return fades_.fOTLen; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return false; }
    // The panels are made once and used again for each selection, so they have to survive being
    // hidden.
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
    engine::Ref<::Common::UI::RichLoopAnim> bgTFA_;
    float minHeight_ = 114, margin_ = 0;
    Fades fades_;
};

class Root : public ComponentEx {
public:
    void setup();
    void setSelCatId(base::Hash id); // of gear; 0: none
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Panel> panelTemplate_, panelEA_, panelEL_;
    Fades fades_;
    // The last id handled, compared to skip repeats.
    base::Hash catId_;
};

}

// Shows and hides the panes of glass.
class PlaneVisBtn : public ComponentEx {
public:
    void setup(bool value, std::function<void()> onTapped);
    void update(float dt);
    void setVal(bool value);
    void show() { want(true); }
    void hide() { want(false); }
    bool Current() const;
    // Tells what is wanted, which runs ahead of the fade by the waiting time.
    bool Visible() const { return vis_; }
    void fields(engine::Fields& f) override;

private:
    void want(bool visible);

    engine::Ref<::Common::UI::TwoStateBtn> body_;
    engine::Ref<::Common::PageLayout::SimpleFadeIORoot> fader_;
    // firstWaitSec_ is setting and countdown in one; timeCnt_ counts from the last change of vis_.
    float firstWaitSec_ = 3, fInWaitSec_ = 0.1f, fOutWaitSec_ = 0.1f, timeCnt_ = 0;
    bool vis_ = false;
};

}
