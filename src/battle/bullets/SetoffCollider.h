#pragma once
#include "battle/bullets/CollisionAttribute.h"

// Counts what it touches, without being hit itself.
class SetoffCollider : public engine::Component {
public:
    void setup(engine::Transform*, CollisionAttributeType, float /*radius*/, float /*length*/, float /*lifeTime*/) {}
    void free() {}
    int getHitCount() const { return 0; }
};
