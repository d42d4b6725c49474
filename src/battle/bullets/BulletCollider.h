#pragma once
#include "battle/bullets/CollisionAttribute.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/physics/Contacts.h"

class BulletBase;
class SetoffCollider;
namespace engine {
class CapsuleCollider;
class RigidBody;
}

// Touches for a bullet whatever it has swept over since the last two frames.
class BulletCollider : public ComponentEx, public engine::TouchListener {
public:
    using Vector3 = engine::Vector3;

    void setup(BulletBase* bullet, Vector3 position, float radius, bool useSetoffCollider);
    void setAttribute(CollisionAttributeType attribute);
    void setRadius(float radius) { radius_ = radius; }
    void setScale(float scale) { scale_ = scale; }
    void update(Vector3 position); // may free it
    void setEnable(bool enable);   // on: with the next update, in its new form
    void free();

    BulletBase* getBulletBase() const { return bulletBase_; }
    Vector3 getColliderStart() const { return last_; }
    engine::CapsuleCollider* getCapsureCollider() const { return capsule_; }
    void addSetoffCollider(SetoffCollider* collider);
    void removeSetoffCollider(const SetoffCollider* collider) {
        if (setoffCollider_.get() == collider) setoffCollider_ = nullptr;
    }

    void triggerBegins(engine::Collider& other) override;
    void fields(engine::Fields& f) override;

private:
    Vector3 calcBasePosition() const;
    bool checkInsideArea(Vector3 position) const;
    bool autoFree();

    engine::Ref<BulletBase> bulletBase_;
    Vector3 last_, prev_, current_;
    float radius_ = 1, scale_ = 1;
    engine::Ref<engine::CapsuleCollider> capsule_;
    engine::Ref<engine::RigidBody> body_;
    float baseRatio_ = 1;        // where its rear end lies: 0 where the bullet was last, 1 where it was before that
    Vector3 basePosition_, way_; // from there to where it is
    engine::Quaternion rotation_;
    CollisionAttributeType attribute_{};
    bool enableRequest_ = false;
    engine::Ref<SetoffCollider> setoffCollider_;
    float autoFreeTimeLimit_ = 0.5f, insideCheckTimer_ = 0;
};
