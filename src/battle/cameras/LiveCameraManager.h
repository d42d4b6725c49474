#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <functional>

class LiveCameraCtrl;
class LiveCameraUIObject;
class UnitBase;
namespace engine {
class Camera;
}

// Films special attacks with a camera of their own, and shows their pictures in front of it.
class LiveCameraManager : public ComponentEx {
public:
    using CameraCallback = std::function<void(engine::Camera*)>;

    void managerSetup(CameraCallback cameraChange); // like the camera that shows the battle now
    void setOwner(UnitBase* owner);
    void liveCameraOn(const std::string& skillId, engine::Vector3); // after a set-up
    void loopWaitEndRequest();
    void liveCameraManagerEnd(); // the battle's camera shows again
    bool IsRunning() const { return isRunning_; }

    LiveCameraCtrl* LiveCamtrl() const { return liveCamera_; }
    engine::Camera* LiveCamera() const;
    engine::Camera* LiveUICamera() const { return uiCamera_; }

    void registUIObject(const std::vector<LiveCameraUIObject*>& objects); // not while it runs
    void runEffect(base::Hash key, float delay, float time);

    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void clearUIObject();

    engine::Ref<LiveCameraCtrl> liveCamera_;
    engine::Ref<engine::Camera> uiCamera_;
    bool isRunning_ = false, isSetup_ = false;
    int64_t endedIn_ = -1; // frame
    CameraCallback cameraChangeFunction_;
    std::vector<engine::Ref<LiveCameraUIObject>> currentCtrlEffectObjs_;
};
