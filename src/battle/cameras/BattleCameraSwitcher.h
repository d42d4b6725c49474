#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

class LiveCameraManager;
class UnitBase;
namespace engine {
class Camera;
}

// Chooses between the battle's camera and those of special skills.
class BattleCameraSwitcher : public engine::Component {
public:
    static BattleCameraSwitcher* Instance() { return instance_g; } // null outside of battles

    engine::Camera* CurrentCamera() const { return BattleCamera(); }
    engine::Camera* BattleCamera() const;
    void setCameraRender(bool isBattle); // false: only the display
    void setLiveCameraOwner(UnitBase*) {}
    void liveCameraOn(const std::string&, engine::Vector3) {}
    void forceEndLiveCamera() {}
    LiveCameraManager* getLiveCameraManager() const { return nullptr; }
    void addShakeForce(float, float, float, float) {}

    void created() override { instance_g = this; }

private:
    static inline engine::Ref<BattleCameraSwitcher> instance_g;
};
