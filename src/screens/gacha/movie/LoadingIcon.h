/*
 * Declares an animated icon and a fading image that callers switch by a flag or by the function
 * show returns, while the owner calls update every frame to move them.
 */
#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIImageEx;
}
namespace engine {
class Animator;
}

// What covers the change from one prize to the next.
namespace Pages::Frame::GachaTop::SubPages::Movie::LoadingIcon {

class Body : public ComponentEx {
public:
    bool visible = false;
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
};

class Handler : public ComponentEx {
public:
    std::function<void()> show(); // what it gives hides it again
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> template_, body_;
};

class Fader : public ComponentEx {
public:
    bool visible = false, blockRaycast = true;
    void update(float dt);
    // True as soon as visible changes, even before the next update, because alpha_ still stands at
    // the other end.
    bool IsRunning() const { return visible ? alpha_ != 1 : alpha_ != 0; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> img_;
    float alpha_ = 0;
};

}
