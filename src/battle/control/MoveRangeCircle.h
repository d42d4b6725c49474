#pragma once
#include "core/ComponentEx.h"

// Marks the middle of the field, at the height of the player's character.
class MoveRangeCircle : public ComponentEx {
public:
    void eachUpdate() override;
};
