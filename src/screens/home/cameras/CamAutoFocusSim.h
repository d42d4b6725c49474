#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Stream.h"

namespace engine {
class Blur;
class Camera;
class Vignette;
}
namespace Scenario {
class ScenarioPlayerHome;
}
namespace Sound {
struct AtomSourceHolder;
}

namespace Pages::Frame::HomeTop {

// The lens: while the camera zooms, and after it has changed, the picture comes into focus, and its motor hums.
class CamAutoFocusSim : public ComponentEx {
public:
    bool forceStop = true; // its owner's: nobody can see it

    void setup(Scenario::ScenarioPlayerHome* homePlayer);
    void update(float dt);
    void disabled() override { setVolume(0); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void beginSound();
    void setVolume(float volume);
    Sound::AtomSourceHolder* source() const;

    engine::Ref<engine::Vignette> vignetteFx_;
    engine::Ref<engine::Blur> blurFx_;
    float focusHL_ = 0.1f, minBlur_ = 0.05f, blrDwnSmplMin_ = 0.7f, fadeInTLen_ = 0.5f;
    engine::Curve blurCurve_, vgntCurve_, caCurve_, fadeInCurve_, fcsSeVCurve_, fcsSePCurve_;
    std::string focusSe_;

    engine::Ref<Scenario::ScenarioPlayerHome> homePlayer_;
    engine::Ref<engine::Camera> camera_;
    float fadeInTimeCnt_ = 0, lastFov_ = 0;
    int focusSE_ = -1; // the handle of its sound
};

}
