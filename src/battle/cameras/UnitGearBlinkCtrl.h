#pragma once

// Makes parts of a character's gear blink.
class UnitGearBlinkCtrl {
public:
    static inline bool forceDisable_g = false;
};
