#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

class BattleCameraCtrl;
class LiveCameraManager;
class UnitBase;
namespace engine {
class Camera;
}

// Chooses between the battle's camera and those of special skills.
class BattleCameraSwitcher : public ComponentEx {
public:
    static BattleCameraSwitcher* Instance() { return instance_g; } // null outside of battles

    engine::Camera* CurrentCamera() const { return currentCamera_; } // that shows the battle now
    void CurrentCamera(engine::Camera* camera);
    engine::Camera* BattleCamera() const;
    void setCameraRender(bool isBattle); // false: only the display
    void battleCameraOn();
    void addShakeForce(engine::Vector2 force, float waitTime, float fadeTime); // not during a special skill

    void setLiveCameraOwner(UnitBase* unit);
    void liveCameraOn(const std::string& skillId, engine::Vector3 lookAt);
    void forceEndLiveCamera();
    LiveCameraManager* getLiveCameraManager() const { return liveCameraManager_; }

    void created() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void liveCameraOnFunction();

    static inline engine::Ref<BattleCameraSwitcher> instance_g;
    engine::Ref<BattleCameraCtrl> battleCamera_;
    engine::Ref<LiveCameraManager> liveCameraManager_;
    engine::Ref<engine::Camera> currentCamera_;
};
