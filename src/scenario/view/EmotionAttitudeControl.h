#pragma once
#include "gfx/effects/EffectBody.h"

namespace PageCommon {
class TheaterStage;
}

namespace Scenario {

// A mark that floats beside a head and faces the camera.
class EmotionAttitudeControl : public Common::EffectBody {
public:
    void setupStage(PageCommon::TheaterStage* stage) { stage_ = stage; }
    engine::Stream<engine::Unit> playOneShotAsObservable(float seconds = 0) override;
    void update(float dt); // its place alone: turn and size are its own
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> target_; // hidden until it has been turned once
    engine::Ref<PageCommon::TheaterStage> stage_;
};

}
