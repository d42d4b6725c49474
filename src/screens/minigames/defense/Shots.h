#pragma once
#include "screens/minigames/defense/Blasts.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Camera;
}

namespace Defense {

// Flies on until it leaves the picture, or until it has hit something.
class Shot : public engine::Component {
public:
    void setup(ObjectId id, bool isStrong, engine::Vector2 speed, const engine::Camera* camera);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<const engine::Camera> cam_;
    engine::Vector3 speed_;
    std::string tailName_ = "shotTail_0001";
    float tailGain_ = -0.5f; // its own speed, of the shot's
    float createSec_ = 0.1f, createTimer_ = 0;
};

class Tail : public engine::Component {
public:
    void setup(engine::Vector3 velocity) { firstVec_ = velocity; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    float activeTime_ = 0.5f, firstScale_ = 10, lastScale_ = 20, nowTime_ = 0;
    engine::Colour firstColor_{1, 1, 0, 1}, lastColor_{1, 1, 1, 1};
    engine::Curve gainCurve_ = engine::Curve::linear(0, 1, 1, 0);
    engine::Vector3 firstVec_;
};

// Makes shots of flicks. They hang below it.
class InputManager : public engine::Component {
public:
    bool isEnable = false;

    bool IsShortTaped() const { return fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap; }
    bool IsQuitGame() const;
    void clear();
    void eachUpdate() override;
    void fields(engine::Fields& f) override { f("camera_", camera_); }

private:
    void fire(engine::Vector2 from, engine::Vector2 way, double seconds);

    engine::Ref<engine::Camera> camera_;
    InputSystem::FingerInput fInput_{false};
    double beginT_ = 0; // when the finger left where it had touched down
    engine::Vector2 beginPos_;
};

}
