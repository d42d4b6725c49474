#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "math/SmoothLimitedRange.h"

namespace engine {
class Camera;
}

namespace Pages::Frame::Hanger {

// The hangar's camera: it turns around the character, and pans where it is near enough to miss something.
class CamCtrl : public ComponentEx {
public:
    CamCtrl();
    ~CamCtrl() override;

    void setup(std::function<bool()> fingerIsInArea);
    void update(float dt, bool shiftY); // `shiftY`: she makes room for a list
    bool showsFeet = false;             // above that list

    engine::Camera* Body() const { return body_; }
    engine::Transform* BodyTrans() const { return bodyTrans_; }
    const PMath::SmoothLimitedRange<engine::Vector3>& Range() const;
    engine::Vector3 LRot() const; // pitch and yaw in radians, zoom
    float MoveGlitchPow() const;  // rises for a moment when a finger begins to move her
    float Fov() const;
    engine::Vector3 WPos;
    engine::Quaternion WRot;

    void fields(engine::Fields& f) override;

private:
    class CtrlCore;
    struct FadeInAnim {          // the opening, until the player does something
        engine::Curve posZCurve; // degrees of view over seconds
        float tCnt = 0;
        void fields(engine::Fields& f);
    };
    struct MoveGlitch {
        engine::Curve fadeCurve; // over the share of the time
        float fadeTLen = 0.4f, fadeTCnt = 9999, FixedVal = 0;
        int lastTouchCnt = 0;
        void fields(engine::Fields& f);
        void update(float dt, const CtrlCore& core);
    };

    engine::Ref<engine::Camera> body_;
    engine::Ref<engine::Transform> rotTrans_, bodyTrans_;
    float rotSpd_ = 0.043f; // radians for a drag over the whole height
    float rotHL_ = 0.2f, rotSnapTL_ = 1, posSpd_ = 0.08f, posSnapTL_ = 1;
    float fovMin_ = 40, fovMax_ = 70, fovOVLMMin_ = 5, fovOVLMMax_ = 20;
    float pitchMin_ = -35, pitchMax_ = 10, pitchOVLM_ = 25;
    engine::Vector2 posMovableSize_{1, 2}, posMovableOLM_{1, 1};
    float posYDef_ = 0, posYShift_ = -0.2f, posShiftHL_ = 0.1f;
    float posXShift_ = 0; // and aside, where the list's numbers leave room
    float feetPitch_ = 0; // so far it looks down at them
    MoveGlitch moveGlitch_;
    FadeInAnim fadeInAnim_;

    std::unique_ptr<CtrlCore> ctrlCore_;
    std::function<bool()> fingerIsInArea_;
    bool isFadeIn_ = true;
    float posYRate_ = 0, lookedDown_ = 0;
    engine::Quaternion straight_;
};

}
