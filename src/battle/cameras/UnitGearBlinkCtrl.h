#pragma once
#include "engine/Math.h"
#include "engine/Stream.h"

class ShinyLook;

// Makes parts of a character's gear blink once.
class UnitGearBlinkCtrl {
public:
    static inline bool forceDisable_g = false;

    explicit UnitGearBlinkCtrl(std::shared_ptr<ShinyLook> look) : look_(std::move(look)) {}
    engine::Stream<engine::Unit> play(engine::Colour colour, float duration); // from black to the colour and back
    void stop();

private:
    std::shared_ptr<ShinyLook> look_;
};
