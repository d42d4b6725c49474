#pragma once
#include "core/ComponentEx.h"
#include "engine/Transform.h"

namespace Common {

// One effect that is played, stopped and given back to its pool.
class EffectBody : public ComponentEx {
public:
    void play() { object()->setActive(true); }
    void playOneShot(float /*seconds*/ = 0) { play(); } // 0: as long as the effect itself says
    void stop() { object()->setActive(false); }
    void release() { stop(); }
    EffectBody* cloneInstantiate() const { return engine::instantiate(this); } // in no pool
    void update(float /*dt*/) {}
    engine::Vector3 LocalScale() const { return transform()->localScale(); }
    void LocalScale(engine::Vector3 scale) { transform()->setLocalScale(scale); }
    bool IsAlive() const { return object()->isActive(); }
};

}
