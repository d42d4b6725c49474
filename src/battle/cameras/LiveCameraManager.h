#pragma once
#include "engine/Component.h"

class LiveCameraCtrl;
class LiveCameraUIObject;

// Plays the cameras of special skills.
class LiveCameraManager : public engine::Component {
public:
    bool IsRunning() const { return false; }
    LiveCameraCtrl* LiveCamtrl() const { return nullptr; }
    void registUIObject(const std::vector<LiveCameraUIObject*>&) {}
    void liveCameraManagerEnd() {}
    void loopWaitEndRequest() {}
};
