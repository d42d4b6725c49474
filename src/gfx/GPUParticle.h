#pragma once
#include "engine/Object.h"

namespace Common::GPUP {

// Groups of particles. Stand-in: it switches what hangs below it.
class GPUParticle : public engine::Component {
public:
    void setup(bool isActive) { activate(isActive); }
    void activate(bool isActive) { object()->setActive(isActive); }
};

}
