#pragma once
#include "core/ComponentEx.h"

namespace Common {

// One effect that is played, stopped and given back to its pool.
class EffectBody : public ComponentEx {
public:
    void play() { object()->setActive(true); }
    void stop() { object()->setActive(false); }
    void release() { stop(); }
    EffectBody* cloneInstantiate() const { return engine::instantiate(this); } // in no pool
    void update(float /*dt*/) {}
    bool IsAlive() const { return object()->isActive(); }
};

}
