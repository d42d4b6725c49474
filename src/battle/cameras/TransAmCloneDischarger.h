#pragma once
#include "battle/cameras/TransAmClone.h"
#include "battle/control/StopDisposable.h"
#include "engine/Math.h"
#include "engine/Stream.h"

namespace Common::Avatar {
class MirelAvatarProvider;
}

// The after-images of a battle.
class TransAmCloneDischarger {
public:
    engine::Stream<engine::Unit> setup(engine::Transform*) { return engine::unit(); }
    struct Times {
        float interval = 0, keep = 0;
    };
    engine::Stream<engine::Unit> play(Common::Avatar::MirelAvatarProvider*, TransAmEffectType, engine::Colour, Times,
                                      StopHandle) {
        return engine::unit();
    }
};
