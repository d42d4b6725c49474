#pragma once
#include "battle/control/StopDisposable.h"
#include "engine/Math.h"
#include "engine/Stream.h"

class ShinyLook;
namespace Common::Avatar {
class MirelAvatarProvider;
}

// Makes a whole figure shine in a colour, from the subscription until it is stopped.
class UnitShiningCtrl {
public:
    static inline bool forceDisable_g = false;
    using Done = engine::Stream<engine::Unit>;

    void setup(Common::Avatar::MirelAvatarProvider* provider);
    void setup(std::shared_ptr<ShinyLook> look) { look_ = std::move(look); }
    Done play(engine::Colour colour, bool keep, StopHandle stop); // `keep`: also where others colour it meanwhile
    Done play(engine::Colour colour, float seconds);
    void Dispose(); // at once

private:
    std::shared_ptr<ShinyLook> look_; // null: there is no figure
};
