/*
 * Keeps ready copies of effect templates and shows them at points of the screen. regist fills a
 * ring of inactive copies under the hash of the template's name, play takes the front one and puts
 * it at the back, and eachUpdate switches off those that have burnt out. setup must hand over a
 * camera first, or play does nothing.
 */
#include "gfx/effects/ParticlePool.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "gfx/effects/ParticleSystemEx.h"

COMPONENT(Fx::ParticlePool)

namespace Fx {

engine::Vector3 screenToWorld(const engine::Camera& camera, engine::Vector2 screenPos) {
    // Halfway between the two planes: near 1 and far 101 give a depth of 51.
    return camera.screenToWorld({screenPos.x, screenPos.y, (camera.nearPlane() + camera.farPlane()) * 0.5f});
}

void ParticlePool::regist(const ParticleSystemEx& pSysTemplate, int cacheSize) {
    const base::Hash key = base::hashName(pSysTemplate.name());
    auto& ring = caches_[key];
    for (; int(ring.size()) > cacheSize; ring.pop_front())
        if (ring.front()) engine::destroy(ring.front()->object());
    while (int(ring.size()) < cacheSize) {
        ParticleSystemEx* made = engine::instantiate(&pSysTemplate, transform());
        made->object()->setActive(false);
        // New copies go to the front, so they play before those already used.
        ring.push_front(made);
    }
    // An empty ring must not stay, since play takes front() of whatever ring it finds.
    if (ring.empty()) caches_.erase(key);
}

void ParticlePool::play(base::Hash nameHash, engine::Vector2 screenPos) {
    const auto found = caches_.find(nameHash);
    if (found == caches_.end() || !tgtCamera_) return;
    auto& ring = found->second;
    const engine::Ref<ParticleSystemEx> next = ring.front();
    ring.pop_front();
    ring.push_back(next);
    if (!next) return;
    next->object()->setActive(true);
    next->transform()->setPosition(screenToWorld(*tgtCamera_, screenPos));
    next->play();
}

void ParticlePool::eachUpdate() {
    for (const auto& [name, ring] : caches_)
        for (const auto& effect : ring)
            if (effect && effect->object()->isActive() && !effect->isAlive()) effect->object()->setActive(false);
}

}
