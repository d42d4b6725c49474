/*
 * Steps the particles of all enabled systems in the Layout phase, and passes play, pause, stop and
 * clear on to them, with or without the systems below.
 */
#include "engine/drawing/ParticleSystem.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/ParticleRenderer.h"

namespace engine {

COMPONENT(ParticleSystem)

static World::System particleSystems{Phase::Layout, [] { ParticleSystem::stepAll(Time::delta()); }};

// Not owned: enabled adds a system and disabled must take it out again.
static std::vector<ParticleSystem*> running;

// An odd factor keeps seeds apart for ids that differ in their low 32 bits. The seed 0 becomes 1
// in Particles.
ParticleSystem::ParticleSystem() : particles(uint32_t(instanceId()) * 2654435761u) {}

void ParticleSystem::fields(Fields& f) {
    f("playOnAwake", playOnAwake);
    particles.settings.fields(f);
}

template <class F>
void ParticleSystem::each(bool withChildren, F&& act) {
    act(*this);
    if (!withChildren) return;
    // The list can contain this system too, which has already had its turn.
    for (ParticleSystem* system : object()->getAllInChildren<ParticleSystem>(true))
        if (system != this) act(*system);
}

void ParticleSystem::play(bool withChildren) {
    each(withChildren, [](ParticleSystem& system) { system.particles.play(); });
}
void ParticleSystem::pause(bool withChildren) {
    each(withChildren, [](ParticleSystem& system) { system.particles.pause(); });
}
void ParticleSystem::stop(bool withChildren) {
    each(withChildren, [](ParticleSystem& system) { system.particles.stop(); });
}
void ParticleSystem::clear(bool withChildren) {
    each(withChildren, [](ParticleSystem& system) { system.particles.clear(); });
}
bool ParticleSystem::isPlaying() const { return particles.isPlaying(); }

void ParticleSystem::enabled() {
    running.push_back(this);
    if (playOnAwake) particles.play();
}

void ParticleSystem::disabled() {
    std::erase(running, this);
    // If only the component was switched off, its particles wait and go on later. If the object
    // went inactive, they are dropped, and the next play begins anew.
    if (object()->isActiveInHierarchy()) return;
    particles.stop();
    particles.clear();
}

void ParticleSystem::stepAll(float delta) {
    for (ParticleSystem* system : running) system->particles.step(delta, system->transform()->toWorld());
}

}
