#pragma once
#include "gfx/filters/GlitchMonitor.h"

namespace Pages::Frame::HomeTop {

// Covers the stage while it isn't ready, or while somebody changes. Until it opens for the first time it says that home
// loads, and that goes first.
class Curtain : public Common::Fx::GlitchMonitor::FadeIO::Handler {
public:
    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> loadingTemplate_, loadingObj_;
};

namespace LoadingIcon {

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
    engine::Subscription show(); // until it is disposed
    void update() {
        if (body_) body_->update();
    }
    void fields(engine::Fields& f) override { f("bodyTemplate_", bodyTemplate_); }

private:
    engine::Ref<Body> bodyTemplate_, body_;
};

}

}
