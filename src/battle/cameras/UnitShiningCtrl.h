#pragma once
#include "battle/control/StopDisposable.h"
#include "engine/Math.h"
#include "engine/Stream.h"

namespace Common::Avatar {
class MirelAvatarProvider;
}

// Makes a character shine.
class UnitShiningCtrl {
public:
    static inline bool forceDisable_g = false;
    void setup(Common::Avatar::MirelAvatarProvider*) {}
    engine::Stream<engine::Unit> play(engine::Colour, bool /*keep*/, StopHandle) { return engine::unit(); }
    engine::Stream<engine::Unit> play(engine::Colour, float /*seconds*/) { return engine::unit(); }
    void Dispose() {}
};
