#pragma once
#include "battle/cameras/WindTrailParam.h"
#include "battle/control/StopDisposable.h"
#include "core/ComponentEx.h"

namespace engine {
class TrailRenderer;
}

// One streak behind a moving node.
class WindTrail : public ComponentEx {
public:
    void setup(); // keeps its own look
    const WindTrailParam& OwnLook() const { return baseParam_; }
    // Follows the node for the duration, or until it is stopped, and fades.
    engine::Stream<engine::Unit> play(engine::Transform* parent, const WindTrailParam& param, StopHandle stop);
    int Turn() const { return turn_; } // another one with each play
    void stop() { ++turn_; }

private:
    void setAlpha(float ratio);

    engine::Ref<engine::TrailRenderer> trail_;
    WindTrailParam baseParam_, param_;
    int turn_ = 0;
};
