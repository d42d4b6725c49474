#pragma once
#include "engine/Math.h"

namespace Fx {

// The particles that all buttons share. Nobody has built them yet.
class ButtonParticleManager {
public:
    enum class Type { Default, Back };
    static bool tryPlay(Type, engine::Vector2 /*screenPos*/) { return false; }
};

}
