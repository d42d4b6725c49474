#pragma once
#include "battle/bullets/AdditionalInfo.h"
#include "engine/Component.h"

class BulletBase;

// Decides once a frame whom each bullet has hit.
class CollisionManager : public engine::Component {
public:
    static CollisionManager* Instance() { return instance_g; } // null outside of battles

    void addHitCheckTargetIfNeeded(BulletBase*, HitResponseObject*, const AdditionalInfo&) {}
    void update() {}

    void created() override { instance_g = this; }

private:
    static inline engine::Ref<CollisionManager> instance_g;
};
