#pragma once
#include "core/ComponentEx.h"
#include "math/SmoothLinedSampler.h"

namespace engine {
class Camera;
}

// Trails a camera through the room, and leans into the way that it flies.
namespace Pages::Frame::HomeTop::Drone {

class Body : public ComponentEx {
public:
    void setup(engine::Camera* targetCam);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    float rollingRate_ = 10, posHL_ = 0.1f;
    engine::Ref<engine::Transform> tgtTrans_;
    PMath::SmoothLinedSamplerVector3 vSmpl_{5};
    engine::Vector3 lastPos_;
    engine::Quaternion lastRot_;
};

class Handler : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> targetCam_;
    engine::Ref<Body> bodyTemplate_, body_;
};

}
