#pragma once
#include "battle/cameras/FollowupCamera.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include <functional>

// Camera moves by name around a unit. Stand-in: each takes half a second, in which nothing moves.
class FollowupCameraCtrl : public engine::Component {
public:
    using Callback = std::function<void()>;

    void setup() { isReady_ = true; }
    bool IsReady() const { return isReady_; }
    engine::Routine addAsyncFollowupCameras(std::vector<std::string> cameraNames);
    const FollowupCamera* getFollowupCamera(const std::string&) const { return &move_; } // null: there is none
    struct Play {
        std::string cameraName;
        engine::Ref<engine::Transform> target;
        engine::Vector3 basePosition;
        float baseRotationY = 0;
        Callback onStart = {}, onEnd = {};
    };
    void requestPlay(Play play);

private:
    engine::Routine run(Play play);

    FollowupCamera move_;
    bool isReady_ = false;
};
