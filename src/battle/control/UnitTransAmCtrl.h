#pragma once
#include "battle/control/StopDisposable.h"
#include "engine/Math.h"
#include "engine/Stream.h"

class UnitShiningCtrl;
namespace Common::Avatar {
class MirelAvatarProvider;
}

// A glow of the whole figure that stays until it is ended.
class UnitTransAmCtrl {
public:
    using StopDisposable = ::StopDisposable;

    ~UnitTransAmCtrl() { Dispose(); }
    void setup(Common::Avatar::MirelAvatarProvider* provider);
    engine::Stream<engine::Unit> play(engine::Colour colour, StopHandle stop);
    void Dispose();

private:
    std::shared_ptr<UnitShiningCtrl> shiningCtrl_;
    StopHandle running_;
};
