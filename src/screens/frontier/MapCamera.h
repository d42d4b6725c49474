#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "math/SmoothLinedSampler.h"
#include "ui/input/FingerInput.h"

namespace UI {
class UIGraphicPointerInsideChecker;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Looks down on the ground (y = 0). One finger pulls the ground along, two zoom and turn, and a tap tells its place.
class MapCamera : public ComponentEx {
public:
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    void setup(::UI::UIGraphicPointerInsideChecker* touch, std::function<void(Vector3 ground)> onTapped);
    void reset(Vector3 ground);     // looks there, and doesn't heed fingers until it begins
    void begin(Vector2 groundSize); // which limits how far it goes
    void focus(Vector3 ground) { target_ = Vector2(ground.x, ground.z); } // glides there, unless a finger takes over
    void update(float dt, bool hasPanel); // a panel covers the lower half: what it looks at stands above that
    Vector3 groundAt(Vector2 screen) const;
    Vector2 screenOf(Vector3 ground) const { return camera_->worldToScreen(ground).xy(); }

    void fields(engine::Fields& f) override;

private:
    void drag(float dt);
    void pinch(float dt);
    void glide(float dt);
    void place();
    Vector3 lookedAt() const; // the middle of the view

    engine::Ref<engine::Camera> camera_;
    float height_ = 17, fovMin_ = 25, fovMax_ = 40, margin_ = 1;
    float shiftAlone_ = 0, panelShift_ = -2; // without a panel, and with one

    engine::Ref<::UI::UIGraphicPointerInsideChecker> touch_;
    std::function<void(Vector3)> onTapped_;
    InputSystem::FingerInput fingers_{true};
    Vector2 at_; // on the ground
    std::optional<Vector2> target_;
    float fovAtFirst_ = 30;
    float shift_ = 0;                                                  // along its up axis
    std::unique_ptr<PMath::SmoothLimitedRangeMovable<Vector2>> range_; // null until it begins
    std::unique_ptr<PMath::SmoothLimitedRangeMovable<float>> zoom_;
    PMath::SmoothLinedSamplerVector2 speeds_{5};
};

}
