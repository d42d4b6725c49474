#pragma once
#include "engine/Component.h"
#include "screens/minigames/defense/Stage.h"

namespace engine {
class Collider;
class SphereCollider;
class SpriteRenderer;
}

// Bursts, and the chains that they make.
namespace Defense {

// On whatever can hit enemies. A negative step kills at once, and nobody scores.
class BlastInfo : public engine::Component {
public:
    int combo = 0; // the step of the chain
    ObjectId objectId, groupId;
    void setup(int step, ObjectId object, ObjectId group) { combo = step, objectId = object, groupId = group; }
    void fields(engine::Fields& f) override { f("combo", combo); }

    static BlastInfo* of(const engine::Collider& collider); // its colliders hang below it; null: it has none
};

// Grows, and is gone with its picture.
class BlastWind : public engine::Component {
public:
    void setup(bool flipX, bool flipY);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    float maxTime = 0.5f, deadTime = 1; // until it is as large as it gets, and until it may go
    engine::Colour color{1, 1, 1, 1};
    engine::Ref<engine::SphereCollider> collider_;
    float aliveTime_ = 0, maxRadius_ = 0, animEndTime_ = -1;
};

class BlastWindManager : public engine::Component {
public:
    BlastWind* create(engine::Vector2 position, int step, ObjectId group, const BlastSequence::BlastDisp& look = {});
    void createSequense(engine::Vector2 position, int step, ObjectId group, const BlastSequence* sequence);
    void clear();
    int BlastCount() const;
};

}
