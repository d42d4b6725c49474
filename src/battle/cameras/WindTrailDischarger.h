#pragma once
#include "battle/cameras/WindTrailParam.h"
#include "battle/control/StopDisposable.h"
#include "engine/Stream.h"

namespace engine {
class Transform;
}

// The streaks of a battle, eight at most.
class WindTrailDischarger {
public:
    engine::Stream<engine::Unit> setup(engine::Transform*) { return engine::unit(); }
    WindTrailParam& WorkParam() { return workParam_; } // to fill and play
    engine::Stream<engine::Unit> play(engine::Transform*, const WindTrailParam&, StopHandle = nullptr) {
        return engine::unit();
    }
    engine::Stream<engine::Unit> play(engine::Transform*, engine::Colour, const engine::Gradient*, float /*duration*/,
                                      StopHandle) {
        return engine::unit();
    }
    void stopAll() {}

private:
    WindTrailParam workParam_;
};
