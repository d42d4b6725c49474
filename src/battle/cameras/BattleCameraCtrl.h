#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Transform.h"

class UnitBase;
namespace engine {
class Camera;
}

// The camera that follows the player's character. Stand-in: it keeps behind her.
class BattleCameraCtrl : public engine::Component {
public:
    static constexpr int UpdateOrder = 10;
    static BattleCameraCtrl* Instance() { return instance_g; } // null outside of battles

    engine::Camera* getCameraComponent() const;
    void setCameraEnable(bool enable);
    void setOwner(engine::Transform* owner) { owner_ = owner; }
    engine::Transform* getOwnerTransform() const { return owner_; }
    void resetCamera(engine::Vector3) { follow(1); } // at once behind its owner, wherever that is
    engine::Vector3 getLookAtPosition() const;
    float CameraDist() const { return 8; }
    engine::Vector3 convertDirection(engine::Vector3 swipeVector, engine::Vector3 unitUp) const; // on the ground
    void skipDelayTarget() { follow(1); }
    void setTempLerpScale(float, float, float) {}
    void resetTempLerpScale() {}
    void activateAttackCamera(UnitBase*, UnitBase*) {}
    void enableSpeedParticle(bool) {}
    engine::Component* Flare() const { return nullptr; }

    void created() override { instance_g = this; }
    void eachLateUpdate() override { follow(0.1f); }

private:
    void follow(float share);

    static inline engine::Ref<BattleCameraCtrl> instance_g;
    engine::Ref<engine::Transform> owner_;
};
