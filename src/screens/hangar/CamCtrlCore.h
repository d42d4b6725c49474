#pragma once
#include "engine/Ref.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "math/SmoothLinedSampler.h"
#include "ui/input/FingerInput.h"

namespace Pages::Frame::Hanger {

// Turns, zooms and pans a camera by fingers and keys, all of it within soft limits. Where the camera stands is up to
// whoever derives from it.
class CamCtrlCore {
public:
    struct Setting { // degrees and seconds
        float rotSpd = 0, rotHL = 0, rotSnapTL = 0;
        float fovMin = 0, fovMax = 0, fovOVLMMin = 0, fovOVLMMax = 0;
        float pitchMin = 0, pitchMax = 0, pitchOVLM = 0;
    };

    CamCtrlCore();
    virtual ~CamCtrlCore() = default;

    void setup(const Setting& setting) { setting_ = setting; }
    virtual void begin(engine::Camera* cam, engine::Transform* camTrans, float camPosZ);
    virtual bool update(float dt, bool fingerIsInArea); // whether the player does something, a release counts
    virtual engine::Vector3 rotScaling(engine::Vector3 src) { return src; }
    virtual void updatePosMovable(float dt, std::optional<engine::Vector2> dPos) = 0;
    void updateRotMovable(float dt, std::optional<engine::Vector3> dRot);

    static float deg2Scale(float deg);
    float Fov() const;
    bool IsInit() const { return rotMvbl != nullptr; }

    engine::Ref<engine::Camera> cam;
    engine::Ref<engine::Transform> camTrans;
    float camPosZ = 0;
    float rolling = 0;                                                // radians; turns drags along
    std::unique_ptr<PMath::SmoothLimitedRangeMovableVector3> rotMvbl; // pitch and yaw in radians, zoom
    PMath::SmoothLinedSamplerOf<engine::Vector2> rotSmth{5};
    InputSystem::FingerInput fInput{true};

private:
    struct Move {
        engine::Vector2 turn, pan;
        float zoom = 0;
    };
    std::optional<Move> readInput(float dt);
    Move readKeys(engine::Vector2 way, float zoomWay, float dt) const;
    engine::Vector2 rolled(engine::Vector2 v) const;

    Setting setting_;
    float keyPressedTLen_ = 0;
};

}
