/*
 * Lets the player zoom and turn the home camera with fingers or wheel. Base::eachUpdate sums up
 * the drag and the pinch of the present gesture, makes the pinch a speed for the zoom motor and
 * sets the field of view; Top::eachUpdate runs it first and then makes the drag a speed for each
 * of its two angles. Gestures set speeds, not places, so a finger held still away from its start
 * keeps the camera turning. A derived class has to create its own motors before it calls
 * Base::started, because that ends in the virtual resetCamera.
 */
#include "screens/home/cameras/CameraCtrl.h"
#include "app/OptionParameters.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "gfx/CameraZoom.h"
#include "math/Statics.h"
#include "screens/home/display/CameraHUD.h"
#include "tables/characters/ActressTableAccessor.h"
#include <cmath>

namespace Pages::Frame::HomeTop::CameraCtrl {

using engine::Vector2, engine::Vector3;
using PMath::Statics;

COMPONENT(Top)

constexpr float ToRadians = 0.017453292f;
constexpr float WheelSeconds = 0.15f; // for which a notch goes on

// --- the motor

float Base::Motor::nmlz(float delta) const { return isCircle ? Statics::normalizeRadian(delta) : delta; }

void Base::Motor::reset(float to) {
    x = cX_ = to;
    rtV = v_ = 0;
}

// First the target moves and is stopped at its limits, then x follows it on the spring. The force
// is worked out at both ends of the step and averaged, which is steadier than using the first
// alone.
void Base::Motor::update(float dt) {
    cX_ += rtV * dt;
    if (cX_ > max) {
        cX_ = max;
        rtV = std::min(rtV, 0.f);
    }
    if (cX_ < min) {
        cX_ = min;
        rtV = std::max(0.f, rtV);
    }
    const float force = a * nmlz(cX_ - x);
    const float nextX = x + v_ * dt, nextV = v_ + force * dt;
    const float nextForce = a * nmlz(cX_ - nextX);
    x += (v_ + nextV) / 2 * dt;
    v_ += (force + nextForce) / 2 * dt;
    // The damping pulls towards the target's speed rather than towards 0, or x would be held back
    // for as long as the target moves.
    v_ = rtV + (v_ - rtV) * Statics::calcRateByHalfLife(vHl, dt);
    // Farther behind than maxDlt, x is pulled along, and its speed is raised at least to the
    // target's so that it does not fall back at once.
    if (nmlz(cX_ - x) > maxDlt) {
        x = cX_ - maxDlt;
        v_ = std::max(v_, rtV);
    }
    if (nmlz(x - cX_) > maxDlt) {
        x = cX_ + maxDlt;
        v_ = std::min(v_, rtV);
    }
    x = nmlz(x);
    cX_ = nmlz(cX_);
}

// --- the zoom

float Base::deg2LogScale(float deg) { return std::log(std::tan(deg * 0.5f * ToRadians)); }
// Undoes deg2LogScale, in which 90 degrees is ln(1) = 0 and 60 degrees is about -0.55.
float Base::logScale2Deg(float s) { return 2 * std::atan(std::pow(Statics::NAPIER_E, s)) * Statics::ToDegrees; }

void Base::started() {
    // A second start returns here, so defaultFov_ keeps the field of view found at the first one
    // and not a zoomed one.
    if (motorZ_) return;
    motorZ_ = Motor{.a = A_Z, .vHl = V_HL_Z, .maxDlt = MAX_DLT_Z};
    defaultFov_ = Camera()->fieldOfView();
    resetCamera();
}

void Base::resetCamera() {
    if (motorZ_) motorZ_->reset(deg2LogScale(defaultFov_));
}

void Base::setFovRange(base::Hash actId, int at, float minimum, float maximum) {
    currentMinFov_ = minimum;
    currentMaxFov_ = maximum;
    if (!actId.value) return;
    const auto own = Singleton<ActressTableAccessor>::Instance()->getCameraZoom(actId);
    // The list is read as pairs of minimum and maximum: Top starts at place 0, DressView at 2,
    // which takes at least four entries. A list that is too short, or an entry below 1, leaves the
    // default standing.
    if (own.Count() < at + 2) return;
    if (own[at] >= 1) currentMinFov_ = float(own[at]);
    if (own[at + 1] >= 1) currentMaxFov_ = float(own[at + 1]);
}

float Base::rise() const {
    const auto seen = [](float degrees) { return std::tan(degrees * 0.5f * ToRadians); };
    // Compares sizes on the screen, not angles: with a default of 60 degrees and a minimum of 30,
    // a zoom at 45 gives (0.577 - 0.414) / (0.577 - 0.268), about 0.53 of nearRise_.
    const float far = seen(defaultFov_), near = seen(MinFov()), now = seen(logScale2Deg(motorZ_->x));
    return near < far ? nearRise_ * std::clamp((far - now) / (far - near), 0.f, 1.f) : 0;
}

void Base::eachUpdate() {
    if (!isShown()) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    fingerInput_.update(FingerIsInArea());
    sinceWheel_ += dt;
    if (fingerInput_.IsLastPinched) {
        pincheTtl_ *= fingerInput_.LastPinchedParam.scale;
        const bool isWheel = engine::Input::axis("Mouse ScrollWheel") != 0; // she can drag on meanwhile
        isPinching_ = !isWheel;
        if (isWheel) sinceWheel_ = 0;
    } else if (!isPinching_) {
        pincheTtl_ = 1;
    }
    if (!fingerInput_.IsLastDragged) { // no finger is down: a notch of the wheel is a pinch of one frame
        dragTtl_ = {};
        wheelTime_ = fingerInput_.IsLastPinched ? WheelSeconds : wheelTime_ - dt;
        isPinching_ = wheelTime_ > 0;
    } else if (std::exchange(wheelTime_, 0.f) > 0) { // she drags right after it
        // The exchange has emptied wheelTime_, so this branch lasts a single frame: it ends the
        // wheel's zoom and lets the drag begin from nothing.
        dragTtl_ = {};
        isPinching_ = false;
    } else if (isPinching_) {
        // After a pinch the drag stays at zero until no finger is down, so lifting one of two
        // fingers does not swing the camera.
        dragTtl_ = {};
    } else {
        const bool isReverse = Singleton<Config::OptionParameters>::Instance()->IsReverseCamCtrl.value();
        const auto& drag = fingerInput_.LastDraggedParam;
        dragTtl_ += (drag.dstPos - drag.srcPos) * (isReverse ? -1.f : 1.f);
    }
    // A pinch spread to 1.2 gives -0.2 * 7 = -1.4 a second on the logarithmic scale, which narrows
    // the view; the clamp allows 2.8 either way.
    motorZ_->rtV = (1 - std::clamp(pincheTtl_, 1 - SPD_MAX_Z, 1 + SPD_MAX_Z)) * SPD_RATE_Z;
    motorZ_->max = deg2LogScale(MaxFov());
    motorZ_->min = deg2LogScale(MinFov());
    motorZ_->update(dt);
    if (std::abs(motorZ_->x) >= 0.001f)
        Camera()->setFieldOfView(std::clamp(logScale2Deg(motorZ_->x + Fx::zoomShift(*Camera())), 1.f, 179.f));
}

void Base::updateCameraHUDCore(float dt, CameraHUD::Root& hud, CameraHUD::View view) {
    const auto& drag = fingerInput_.LastDraggedParam;
    const bool isDragged = fingerInput_.IsLastDragged;
    const Vector3 at = transform()->position();
    constexpr float ReadSeconds = 0.8f; // what it says of the wheel
    view.vis = isPinching_ || sinceWheel_ < ReadSeconds || (hud.Visible() && isDragged) ||
               dragTtl_.length() / float(engine::Screen::height()) > 0.01f;
    view.camera = Camera();
    view.isDragged = isDragged;
    view.dragSrcPos = isDragged ? drag.dstPos - dragTtl_ : Vector2();
    view.dragDstPos = drag.dstPos;
    view.pinchScale = std::clamp(pincheTtl_, 1 - SPD_MAX_Z, 1 + SPD_MAX_Z);
    view.isPinching = isPinching_;
    view.height.value = at.y;
    // eachUpdate added the shift to the camera, so it is taken off again to show the player's own
    // zoom within its range.
    const float zoom = deg2LogScale(Camera()->fieldOfView()) - Fx::zoomShift(*Camera());
    view.fov = {.value = logScale2Deg(zoom), .min = MinFov(), .max = MaxFov()};
    view.posXY = {at.x, at.z};
    hud.update(dt, view);
}

// --- from its place

void Top::fields(engine::Fields& f) {
    TheaterStageCameraCtrl::fields(f);
    f("maxAngle_", maxAngle_);
    f("minAngle_", minAngle_);
    f("nearRise_", nearRise_);
}

void Top::MotorXY::reset() {
    v = pos = {};
    x_.reset(0);
    y_.reset(0);
}

void Top::MotorXY::update(float dt) {
    x_.rtV = v.x;
    y_.rtV = v.y;
    for (int i = 0; i < 3; ++i) {
        x_.update(dt / 3);
        y_.update(dt / 3);
    }
    pos = {x_.x, y_.x};
}

void Top::started() {
    setFocusAvatar({});
    if (!motorXY_) {
        const auto motor = [](float min, float max) {
            return Motor{
                .max = max * ToRadians, .min = min * ToRadians, .a = A_XY, .vHl = V_HL_XY, .maxDlt = MAX_DLT_XY};
        };
        motorXY_ = MotorXY{.x_ = motor(minAngle_.x, maxAngle_.x), .y_ = motor(minAngle_.y, maxAngle_.y)};
        drgSmth_.fill({});
    }
    Base::started();
}

void Top::resetCamera() {
    if (!motorXY_) return;
    Base::resetCamera();
    motorXY_->reset();
    drgSmth_.fill({});
}

void Top::setFocusAvatar(base::Hash actId) {
    Base::setFocusAvatar(actId);
    setFovRange(actId, 0, minAngle_.z, maxAngle_.z);
}

void Top::eachUpdate() {
    Base::eachUpdate();
    if (!motorXY_ || !LookatObj() || !Camera()) return;
    const Vector3 target = LookatObj()->position() + Vector3{0, rise(), 0};
    const Vector3 away = transform()->position() - target;
    const float yaw = std::atan2(away.x, -away.z), pitch = std::atan2(away.y, std::hypot(away.x, away.z));
    Vector2 drag = dragTtl_;
    if (drag.length() > SPD_MAX_XY) drag = drag.normalized() * SPD_MAX_XY;
    drgSmth_.addSample(drag);
    const Vector2 held = drgSmth_.Average();
    const float fov = Camera()->fieldOfView(), aspect = Camera()->aspect();
    // The axes cross over, as a drag upwards changes the pitch. Scaling with the field of view
    // slows the turn when zoomed in: 100 of 1000 pixels at 40 degrees give 100 * 40 / 1000 * 0.1 =
    // 0.4 radians a second.
    motorXY_->v = {held.y * fov / float(engine::Screen::height()) * SPD_RATE_XY,
                   held.x * fov * aspect / float(engine::Screen::width()) * SPD_RATE_XY};
    motorXY_->update(Timer::Statics::fixedDeltaT(2, false));
    transform()->setAngles(
        {(pitch - motorXY_->pos.x) * Statics::ToDegrees, (motorXY_->pos.y - yaw) * Statics::ToDegrees, 0});
}

void Top::updateCameraHUD(float dt, CameraHUD::Root& hud) {
    if (!motorXY_) return;
    updateCameraHUDCore(
        dt, hud,
        {.yaw = {.value = motorXY_->pos.y * Statics::ToDegrees, .min = minAngle_.y, .max = maxAngle_.y},
         .pitch = {.value = motorXY_->pos.x * Statics::ToDegrees, .min = minAngle_.x, .max = maxAngle_.x}});
}

}
