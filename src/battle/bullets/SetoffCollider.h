/*
 * Declares a capsule that is both a touch listener and a target for bullets, so that either way of
 * finding a hit ends in the same hit(). One of the three setups has to come first, followed by the
 * link and the delete type, which a setup clears. After that the owner calls update() until the
 * collider frees itself. The flags for parrying and intercepting come from its fields, not from a
 * setup.
 */
#pragma once
#include "battle/bullets/BulletTypes.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/HitResponseObject.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/physics/Contacts.h"

class BulletBase;
class BulletCollider;
namespace engine {
class CapsuleCollider;
class RigidBody;
}

// Cancels the other side's bullets, or only counts them. It stands on the side of who has fired it.
class SetoffCollider : public ComponentEx, public HitResponseObject, public engine::TouchListener {
public:
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;
    // What it is tied to. update() moves it only for Trans; with Bullet, place and form come
    // through followSweep.
    enum class AttachType { None, Trans, Bullet };
    struct Capsule {
        // The length is handed to the capsule as its height.
        float radius = 1, length = 0;
    };

    void setup(CollisionAttributeType attribute, Vector3 position, Quaternion rotation, Capsule capsule, float time);
    void setup(engine::Transform* attachTrans, CollisionAttributeType attribute, float radius, float length,
               float time);
    void setup(BulletCollider* bulletCollider, CollisionAttributeType attribute); // as long as that
    void setLinkBullet(BulletBase* bullet);
    void setDeleteType(SetoffDeleteType type) { deleteType_ = type; }
    void freeRequest() { freeRequest_ = true; } // with its next update
    void free();
    void reset();
    void update();

    void setAttribute(CollisionAttributeType attribute);
    static CollisionAttributeType convertBulletAttribute(CollisionAttributeType attribute);
    void setCapsule(float radius, float length);
    void setRadius(float radius);
    void setLength(float length);
    void setEnable(bool enable);
    void followSweep(const engine::CapsuleCollider& capsule, Vector3 position, Quaternion rotation, Vector3 scale);
    engine::CapsuleCollider* getCapsuleCollider() const { return capsule_; }
    int getHitCount() const { return hitCount_; }       // of all bullets
    int getSetoffCount() const { return setoffCount_; } // of those that end with a hit
    bool IsParry() const { return isParry_; }           // throws back what it can't cancel
    bool IsIntercept() const { return isIntercept_; }   // cuts beams off
    // Lets a caller skip work for beams while no interceptor is enabled.
    static bool canAnyIntercept() { return interceptors_g > 0; }

    bool hit(BulletBase* bullet, AdditionalInfo& additionalInfo) override;
    // Callers have to expect null here, as it answers for no unit.
    UnitBase* getOwnerUnit() override { return nullptr; }
    // Its own id, so each collider counts as a separate target.
    int getHitGroupId() override { return instanceId(); }
    bool isOwner() override { return false; }
    bool isLinkUnit() override { return false; }

    void triggerBegins(engine::Collider& other) override;
    // The flag adds 1 or 0. It must not change while the collider is enabled, or disabled() takes
    // off something else than was added and the shared count stays wrong.
    void enabled() override { interceptors_g += isIntercept_; }
    void disabled() override { interceptors_g -= isIntercept_; }
    void fields(engine::Fields& f) override;

private:
    void begin(AttachType type, CollisionAttributeType attribute, float time);
    void forget();
    void deleteTypeSelf();
    void deleteTypeBullet();
    void playCancelEffect(Vector3 position);

    static inline int interceptors_g = 0; // that are out now
    engine::Ref<engine::CapsuleCollider> capsule_;
    engine::Ref<engine::RigidBody> body_;
    engine::Ref<CollisionAttribute> collisionAttribute_;
    AttachType attachType_{};
    engine::Ref<engine::Transform> attachTrans_;
    engine::Ref<BulletCollider> attachBullet_;
    bool freeRequest_ = false;
    SetoffDeleteType deleteType_{};
    engine::Ref<BulletBase> linkBullet_;
    CollisionAttributeType attribute_{};
    float time_ = 0;
    int setoffCount_ = 0, hitCount_ = 0;
    bool isParry_ = false, isIntercept_ = false;
    // In the time of the area. Neither reset() nor a setup clears it, so the pause between effects
    // carries over into the next use.
    float prevPlayEffectHitTime_ = 0;
};
