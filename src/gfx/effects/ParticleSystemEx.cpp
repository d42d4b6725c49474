/*
 * Starts, stops and queries the particle systems of an object and its children together, gathering
 * them afresh at each call, so that nothing has to be kept up to date.
 */
#include "gfx/effects/ParticleSystemEx.h"

COMPONENT(Fx::ParticleSystemEx)

namespace Fx {

std::vector<engine::ParticleSystem*> ParticleSystemEx::systems() const {
    return object()->getAllInChildren<engine::ParticleSystem>(true);
}

void ParticleSystemEx::play() {
    for (auto* system : systems()) {
        system->stop(false);
        system->clear(false);
        system->play(false);
    }
}

void ParticleSystemEx::stop() {
    for (auto* system : systems()) system->stop(false);
}

bool ParticleSystemEx::isAlive() const {
    // One system still playing is enough; without a single one the effect counts as over.
    return std::ranges::any_of(systems(), [](auto* system) { return system->isPlaying(); });
}

}
