/*
 * Turns finger gestures into the pose of a camera that looks down on the ground. While the ranges
 * exist, update() lets drag(), pinch() or glide() move them, copies their positions to at_ and the
 * field of view, and place() derives the eye from at_. setup() must come before reset(), which
 * needs the field of view stored there, and begin() after it, as the ranges start from where the
 * camera is.
 */
#include "screens/frontier/MapCamera.h"
#include "gfx/CameraZoom.h"
#include "math/Statics.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <algorithm>
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(MapCamera)

using engine::Vector2, engine::Vector3;

constexpr float EaseHalfLife = 0.07f, GlideHalfLife = 0.1f, BackTime = 1, Degree = 0.017453292f;

// Pinches change it by as much as fingers spread, wherever it is.
static float zoomOf(float fov) { return std::log(std::tan(fov * Degree / 2)); }
static float fovOf(float zoom) { return 2 * std::atan(std::exp(zoom)) / Degree; }

void MapCamera::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("height_", height_);
    f("fovMin_", fovMin_);
    f("fovMax_", fovMax_);
    f("margin_", margin_);
    f("shiftAlone_", shiftAlone_);
    f("panelShift_", panelShift_);
}

void MapCamera::setup(UI::UIGraphicPointerInsideChecker* touch, std::function<void(Vector3)> onTapped) {
    touch_ = touch;
    onTapped_ = std::move(onTapped);
    fovAtFirst_ = camera_->fieldOfView();
    shift_ = shiftAlone_;
}

void MapCamera::reset(Vector3 ground) {
    range_ = nullptr;
    zoom_ = nullptr;
    target_.reset();
    camera_->setFieldOfView(fovOf(zoomOf(fovAtFirst_) + Fx::zoomShift(*camera_)));
    at_ = {ground.x, ground.z};
    place();
}

void MapCamera::begin(Vector2 groundSize) {
    const Vector2 margin{margin_, margin_}, reach = groundSize / 2 + margin;
    range_ = PMath::SmoothLimitedRangeMovable<Vector2>::create(-reach, reach, margin, margin, GlideHalfLife, BackTime);
    range_->pos = at_;
    const float shift = Fx::zoomShift(*camera_), nearest = zoomOf(fovMin_) + shift, farthest = zoomOf(fovMax_) + shift;
    // The margins are steps in zoom too: with fovMin_ 25, the near one is that from 20 to 25
    // degrees, about 0.23.
    zoom_ = PMath::SmoothLimitedRangeMovable<float>::create(nearest, farthest, zoomOf(fovMin_) - zoomOf(fovMin_ - 5),
                                                            zoomOf(fovMax_ + 10) - zoomOf(fovMax_), GlideHalfLife,
                                                            BackTime);
    zoom_->pos = zoomOf(camera_->fieldOfView());
    speeds_.fill({});
}

Vector3 MapCamera::groundAt(Vector2 screen) const {
    // From a height of 17 with direction.y -0.85, the ground is 20 along the ray. A level ray has
    // no such point.
    const engine::Ray ray = camera_->screenRay(screen);
    return ray.at(-ray.origin.y / ray.direction.y);
}

Vector3 MapCamera::lookedAt() const {
    const engine::Transform& eye = *camera_->transform();
    return eye.position() - eye.forward() * (eye.position().y / eye.forward().y);
}

void MapCamera::place() {
    engine::Transform& eye = *camera_->transform();
    const Vector3 forward = eye.forward();
    // forward.y is negative, so this steps back from at_ until the eye is height_ up. A negative
    // shift then lowers the eye, and at_ rises on the screen.
    eye.setPosition(Vector3(at_.x, 0, at_.y) + forward * (height_ / forward.y) + eye.up() * shift_);
}

void MapCamera::update(float dt, bool hasPanel) {
    if (dt <= 0) return;
    fingers_.update(touch_ && touch_->IsPointerInside());
    // The share of the old value that stays: at 0.5, a shift on its way from 0 to -2 becomes -1.
    const float rest = PMath::Statics::calcRateByHalfLife(EaseHalfLife, dt);
    shift_ = engine::lerp(hasPanel ? panelShift_ : shiftAlone_, shift_, rest);
    if (!range_) {
        if (target_) at_ = engine::lerp(*target_, at_, rest);
        return place();
    }
    const bool isTap = fingers_.IsLastTapped && fingers_.LastTappedParam.isShortTap;
    if (isTap) {
        range_->Speed({});
        speeds_.fill({});
    } else if (fingers_.IsLastDragged) {
        drag(dt);
    } else if (fingers_.IsLastPinched) {
        pinch(dt);
    } else {
        glide(dt);
    }
    at_ = range_->pos;
    camera_->setFieldOfView(fovOf(zoom_->pos));
    place();
    // Comes last, so that the place is read with the camera where this frame has put it.
    if (isTap) onTapped_(groundAt(fingers_.LastTappedParam.beginPos));
}

void MapCamera::drag(float dt) {
    const auto& finger = fingers_.LastDraggedParam;
    // A finger that goes from x = 3 to x = 5 moves the view by -2, so the ground follows it.
    const Vector3 moved = groundAt(finger.srcPos) - groundAt(finger.dstPos);
    range_->update(dt, {moved.x, moved.z}, false);
    speeds_.addSample(Vector2(moved.x, moved.z) / dt);
    target_.reset();
}

// What lay under the two fingers is under them again.
void MapCamera::pinch(float dt) {
    const auto& finger = fingers_.LastPinchedParam;
    const Vector3 held = groundAt(finger.srcPosLeft), heldToo = groundAt(finger.srcPosRight);
    const Vector3 under = groundAt(finger.dstPosLeft), underToo = groundAt(finger.dstPosRight);
    const Vector3 wanted = heldToo - held, now = underToo - under;
    // Fingers that spread from 2 to 4 apart on the ground give log 0.5, which halves the tangent
    // of half the angle.
    const float zoom = zoomOf(camera_->fieldOfView()) + std::log(wanted.length() / now.length());
    if (!std::isfinite(zoom)) return; // both on one point
    const float turn = (std::atan2(now.z, now.x) - std::atan2(wanted.z, wanted.x)) / Degree;

    engine::Transform& eye = *camera_->transform();
    const Vector3 before = lookedAt();
    eye.setRotation(engine::Quaternion::euler(0, turn, 0) * eye.rotation());
    camera_->setFieldOfView(fovOf(zoom));
    // The turn about the eye has moved the middle of the view. That, and what still parts `held`
    // from the left finger, is what at_ must make up, as place() sets the eye anew from it.
    const Vector3 moved = lookedAt() + held - groundAt(finger.dstPosLeft) - before;
    range_->update(dt, {moved.x, moved.z}, false);
    zoom_->update(dt, zoom - zoom_->pos, false);
    speeds_.addSample(Vector2(moved.x, moved.z) / dt);
    target_.reset();
}

void MapCamera::glide(float dt) {
    // A release that was no short tap: the view goes on at the average speed of the last samples.
    if (fingers_.IsLastTapped) { // let go
        range_->Speed(speeds_.Average());
        speeds_.fill({});
    }
    if (target_)
        range_->pos = engine::lerp(*target_, range_->pos, PMath::Statics::calcRateByHalfLife(EaseHalfLife, dt));
    range_->update(dt, {}, true);
    zoom_->update(dt, 0, true);
}

}
