#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <deque>
#include <unordered_map>

namespace engine {
class Camera;
}

namespace Fx {

class ParticleSystemEx;

// Plays effects at points of the screen. Of each template some copies take turns, so that the oldest burst makes place
// for a new one.
class ParticlePool : public ComponentEx {
public:
    void setup(engine::Camera* targetCamera) { tgtCamera_ = targetCamera; }
    void regist(const ParticleSystemEx& pSysTemplate, int cacheSize);
    void play(base::Hash nameHash, engine::Vector2 screenPos); // one that isn't registered plays nothing

    void eachUpdate() override;

private:
    std::unordered_map<base::Hash, std::deque<engine::Ref<ParticleSystemEx>>> caches_; // the next one first
    engine::Ref<engine::Camera> tgtCamera_;
};

// The point of the screen in the middle of what the camera sees.
engine::Vector3 screenToWorld(const engine::Camera& camera, engine::Vector2 screenPos);

}
