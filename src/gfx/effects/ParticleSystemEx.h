#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/ParticleSystem.h"

namespace Fx {

// All particle systems of an object and below it, as one effect.
class ParticleSystemEx : public ComponentEx {
public:
    using Requires = engine::Needs<engine::ParticleSystem>;

    void play(); // from the beginning
    void stop(); // what lives stays until it dies
    bool isAlive() const;

private:
    std::vector<engine::ParticleSystem*> systems() const;
};

}
