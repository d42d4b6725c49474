#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include <functional>

class LiveCameraCtrl;
class LiveCameraUIObject;
class UnitBase;
namespace engine {
class Camera;
}

// Plays the cameras of special skills.
class LiveCameraManager : public engine::Component {
public:
    void managerSetup(std::function<void(engine::Camera*)>) {}
    void setOwner(UnitBase*) {}
    void liveCameraOn(const std::string&, engine::Vector3) {}
    bool IsRunning() const { return false; }
    LiveCameraCtrl* LiveCamtrl() const { return nullptr; }
    void registUIObject(const std::vector<LiveCameraUIObject*>&) {}
    void liveCameraManagerEnd() {}
    void loopWaitEndRequest() {}
};
