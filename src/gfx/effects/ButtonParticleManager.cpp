/*
 * Plays short particle bursts at a screen position, chosen by type or by a template. At its start
 * the manager sets up a pool on its own object, notes the hashed name of each configured effect
 * and loads the effects, which join the pool as they arrive. The static calls reach it through the
 * instance created last and do nothing when there is none.
 */
#include "gfx/effects/ButtonParticleManager.h"
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "engine/drawing/Camera.h"
#include "gfx/effects/ParticlePool.h"
#include "gfx/effects/ParticleSystemEx.h"

COMPONENT(Fx::ButtonParticleManager)

namespace Fx {

static constexpr int Copies = 2; // of each burst
static engine::Ref<ButtonParticleManager> instance_g;

void ButtonParticleManager::fields(engine::Fields& f) { f("showCamera_", showCamera_); }

void ButtonParticleManager::created() { instance_g = this; }

void ButtonParticleManager::started() {
    auto* pool = object()->getOrAdd<ParticlePool>();
    pool->setup(showCamera_);
    for (const auto& [type, name] : Configs::ButtonParticles()) {
        // Noted before the load, so a type is known even while its effect is still on the way.
        names_[ParticleType(type)] = base::hashName(name);
        const auto load = SceneResources::loadAsync<engine::Object>(name);
        if (!load) continue;
        load->bindTo(object()).subscribe([pool](const engine::Ref<engine::Object>& source) {
            if (auto* effect = source ? source->get<ParticleSystemEx>() : nullptr) pool->regist(*effect, Copies);
        });
    }
}

void ButtonParticleManager::tryPlay(ParticleType type, engine::Vector2 scPos) {
    if (!instance_g) return;
    const auto name = instance_g->names_.find(type);
    auto* pool = instance_g->get<ParticlePool>();
    if (pool && name != instance_g->names_.end()) pool->play(name->second, scPos);
}

void ButtonParticleManager::tryPlay(const ParticleSystemEx* pSysTemplate, engine::Vector2 scPos) {
    auto* pool = instance_g ? instance_g->get<ParticlePool>() : nullptr;
    if (!pool || !pSysTemplate) return;
    // Registered first, because play() finds the effect by the hash of its name.
    pool->regist(*pSysTemplate, Copies);
    pool->play(base::hashName(pSysTemplate->name()), scPos);
}

}
