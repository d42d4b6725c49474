#pragma once
#include "math/NTweener.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "ui/input/SlideCamera.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Sub::UI {

// Slides a camera over the ground (y = 0) with the fingers on this graphic: a drag pans, a pinch zooms to its middle,
// and when it is let go the camera glides on. Its limits are soft. A page's controller says where they are:
//
//     float ZoomMin() const override { return -2; }
//     float getShiftLimitPosBottomX(bool useMargin) const override {
//         return getShiftLimitPosBottomXSimple(westernEdge_, 0.1f, useMargin); // seen a tenth from the left
//     }
class SimpleSlideCameraController : public ::UI::UIGraphicPointerInsideChecker {
public:
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;
    using Range = PMath::SmoothLimitedRangeMovable<Vector3>; // position and speed, in slide space

    // What moves the camera.
    class IStateMachine {
    public:
        virtual ~IStateMachine() = default;
        virtual void tick(float dt) = 0;
        virtual bool IsDragging() const = 0;
        virtual void normalSnap(Vector3 pos, PMath::NTweener::TweenerFunc easing, std::optional<float> time) = 0;
        virtual void haltControll(bool keepShiftSpeed) = 0;
        virtual void reset(bool useSnapEasing) = 0;
        virtual Vector3 NormalSnapTargetPos() const = 0;
    };

    SlideCamera* Camera() const { return camera_; }
    bool IsEnable() const { return isEnable_; }
    void setEnable(bool on);
    bool IsDragging() const { return stateMachine_ && stateMachine_->IsDragging(); }
    // To a place in slide space: slowly with an easing, else at once and wherever it is.
    void normalSnap(Vector3 pos, PMath::NTweener::TweenerFunc easing = nullptr, std::optional<float> time = {});
    Vector3 getNormalSnapTargetPos() const { return stateMachine_->NormalSnapTargetPos(); }
    void haltControll(bool keepShiftSpeed) { stateMachine_->haltControll(keepShiftSpeed); }
    Vector3 getPosGroundFromScreen(std::optional<Vector2> screen = {}) const; // without one: in the middle
    Vector2 getPosScreenFromGround(Vector3 ground) const;

    virtual void setup();  // once, when the camera is ready; nothing moves before
    virtual bool update(); // at most once a frame: whether it ran
    void eachUpdate() override;
    void enabled() override;
    void fields(engine::Fields& f) override;

    std::unique_ptr<Range> createLimitedRangeMovable(bool useMargin) const;
    void refreshLimitedRangeXYLimit(Range& range, bool useMargin) const;

    virtual float ShiftSpeedHalfLife() const { return 0.4f; }
    virtual int ShiftSpeedSampleNum() const { return 5; }
    virtual float NormalSnapEaseTimeLengthDefault() const { return 1; }
    virtual float ClampSnapEaseTimeStartLength() const { return 1; }
    virtual float CameraStopSpeedMax() const { return 30; }
    virtual Vector2 FixDraggingGroundPointToScreenMaxGradient() const { return {5, 5}; } // slide units for a pixel

protected:
    virtual float ZoomMin() const = 0;
    virtual float ZoomMax() const = 0;
    virtual Vector3 ShiftOverLimitLengthMaxTop() const = 0; // how far the soft limits give
    virtual Vector3 ShiftOverLimitLengthMaxBottom() const = 0;
    virtual float ShiftSafeAreaAdditionalLengthTop() const { return 0; } // what `useMargin` adds
    virtual float ShiftSafeAreaAdditionalLengthBottom() const { return 0; }
    virtual float ShiftSafeAreaAdditionalLengthHori() const { return 0; }
    virtual float getShiftLimitPosBottomX(bool useMargin) const = 0;
    virtual float getShiftLimitPosBottomY(bool useMargin) const = 0;
    virtual float getShiftLimitPosTopX(bool useMargin) const = 0;
    virtual float getShiftLimitPosTopY(bool useMargin) const = 0;
    virtual std::unique_ptr<IStateMachine> createStateMachine();

    // Where the camera sees a place of the world at a share of the screen: from the lower or left edge for the bottom
    // limits, from the other one for the top limits.
    float getShiftLimitPosBottomXSimple(Vector3 limitWorldPos, float limitRate, bool useMargin) const;
    float getShiftLimitPosBottomYSimple(Vector3 limitWorldPos, float limitRate, bool useMargin) const;
    float getShiftLimitPosTopXSimple(Vector3 limitWorldPos, float limitRate, bool useMargin) const;
    float getShiftLimitPosTopYSimple(Vector3 limitWorldPos, float limitRate, bool useMargin) const;

private:
    Vector3 cameraAt(Vector3 seen, float rate, Vector3 nearEdge, Vector3 farEdge, bool isAcross) const;

    engine::Ref<SlideCamera> camera_;
    bool isEnable_ = false;
    std::unique_ptr<IStateMachine> stateMachine_;
    int64_t lastUpdateFrameCount_ = -1;
};

}
