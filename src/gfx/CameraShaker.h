#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

namespace Fx {

// Forces that push to one side and the other, frame after frame, until they have faded.
class ShakeForces {
public:
    static constexpr int MAX_PARAM = 100; // what comes on top is dropped

    void add(engine::Vector2 force, float waitTime, float keepTime, float fadeTime);
    void clear();
    bool empty() const { return params_.empty(); }
    // The sum of all pushes. `isRandom`: each is of a random part of its strength.
    engine::Vector2 step(float dt, bool isRandom);

private:
    struct Param {
        engine::Vector2 offset;
        float waitTime, time, currentTime;
        bool isOddFrame;
    };
    std::vector<Param> params_;
};

// Shakes a camera's part of the screen, by pixels, also while the game stands still.
class CameraShaker : public ComponentEx {
public:
    void addForce(engine::Vector2 force, float waitTime, float fadeTime);
    void clear();
    engine::Vector2 ShakeOffset() const { return shakeOffset_; }
    void ShakeOffset(engine::Vector2 offset) { shakeOffset_ = offset; }
    // A camera's part of the screen, so far aside, and so much larger that no edge of the picture comes into sight.
    static engine::Rect moved(engine::Rect part, engine::Vector2 way);

    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    ShakeForces forces_;
    engine::Ref<engine::Camera> camera_;
    engine::Vector2 shakeOffset_;
};

// Shakes its own place, in the game's time.
class CameraShaker2 : public ComponentEx {
public:
    void addForce(engine::Vector2 force, float waitTime, float fadeTime) { addForce(force, waitTime, 0, fadeTime); }
    void addForce(engine::Vector2 force, float waitTime, float keepTime, float fadeTime);
    void clear();
    engine::Vector2 ShakeOffset() const { return shakeOffset_; }
    void ShakeOffset(engine::Vector2 offset) { shakeOffset_ = offset; }

    void eachUpdate() override;

private:
    ShakeForces forces_;
    engine::Vector2 shakeOffset_;
};

}
