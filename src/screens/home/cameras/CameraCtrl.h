#pragma once
#include "base/Hash.h"
#include "engine/drawing/Camera.h"
#include "math/SmoothLinedSampler.h"
#include "scenario/stage/TheaterStage.h"
#include "ui/input/FingerInput.h"

namespace Pages::Frame::HomeTop::CameraHUD {
class Root;
struct View;
}

// How the player looks around at home.
namespace Pages::Frame::HomeTop::CameraCtrl {

// Two fingers zoom, as long as they are apart. Zooms are counted as logarithms, so that they feel the same everywhere.
class Base : public PageCommon::TheaterStageCameraCtrl {
public:
    static constexpr float SPD_RATE_Z = 7, SPD_MAX_Z = 0.4f, A_Z = 111, MAX_DLT_Z = 0.1f, V_HL_Z = 0.02f;

    // Follows a target that moves at a speed, on a spring.
    struct Motor {
        float x = 0, rtV = 0;                               // where it is; how fast its target goes
        bool isCircle = false;                              // in radians, all round
        float max = 0, min = 0, a = 0, vHl = 0, maxDlt = 0; // stiffness; half-life of its speed; the longest lag

        void reset(float to);
        void update(float dt);
        float ShakeOfs() const { return x - cX_; }

        float nmlz(float delta) const;

        float cX_ = 0, v_ = 0; // the target, and its own speed
    };

    void resetCamera() override;
    virtual void updateCameraHUD(float dt, CameraHUD::Root& hud) = 0;
    virtual void setFocusAvatar(base::Hash actId) { focusedActId_ = actId; } // whom it shows; 0: nobody
    virtual float MinFov() const = 0;
    virtual float MaxFov() const = 0;
    static float deg2LogScale(float deg);
    static float logScale2Deg(float s);

    void started() override;
    void eachUpdate() override;

protected:
    void updateCameraHUDCore(float dt, CameraHUD::Root& hud, CameraHUD::View view);
    bool isShown() const { return Camera() && Camera()->object()->isActiveInHierarchy(); }
    // The actress's own zoom, from that place of her list on, where she has one.
    void setFovRange(base::Hash actId, int at, float minimum, float maximum);
    float rise() const; // how much higher it looks because it has come near

    float nearRise_ = 0; // the same when it is as near as can be: so faces stay where they were, below the buttons

    InputSystem::FingerInput fingerInput_{false};
    float defaultFov_ = 0;
    std::optional<Motor> motorZ_;                           // none before the start
    engine::Vector2 dragTtl_;                               // of the present drag, in pixels
    float pincheTtl_ = 1, wheelTime_ = 0, sinceWheel_ = 60; // s: since its last notch
    bool isPinching_ = false;
    base::Hash focusedActId_;
    float currentMinFov_ = 0, currentMaxFov_ = 0;
};

// Stays where it is, and turns as long as a finger is held aside.
class Top : public Base {
public:
    static constexpr float SPD_RATE_XY = 0.1f, SPD_MAX_XY = 150, A_XY = 200, MAX_DLT_XY = 0.015f, V_HL_XY = 0.02f;

    struct MotorXY {
        engine::Vector2 v, pos; // x up, y to the right
        Motor x_, y_;
        void reset();
        void update(float dt);
    };

    void resetCamera() override;
    void setFocusAvatar(base::Hash actId) override;
    void updateCameraHUD(float dt, CameraHUD::Root& hud) override;
    float MinFov() const override { return currentMinFov_; }
    float MaxFov() const override { return currentMaxFov_; }

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Vector3 maxAngle_{0, 0, 1}, minAngle_{0, 0, 1}; // up, to the right, and the field of view
    std::optional<MotorXY> motorXY_;
    PMath::SmoothLinedSamplerVector2 drgSmth_{5};
};

}
