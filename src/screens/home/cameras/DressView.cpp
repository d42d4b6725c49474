/*
 * Flies the camera round a character on a circle and up and down, as far as the player's level
 * allows. eachUpdate lets Base handle the gesture and the zoom, makes the drag a wanted direction
 * no longer than 1, passes it through stepAside while avoidEntranceT_ runs, and smooths it before
 * HoverXY moves; place and pitch then follow from HoverXY's pos. hoverXY_ is made in started, and
 * while it is empty the reset, the update and the HUD return early.
 */
#include "screens/home/cameras/DressView.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "math/Statics.h"
#include "screens/home/display/CameraHUD.h"
#include "tables/characters/ActressTableAccessor.h"
#include "user/UserStatus.h"
#include <cmath>
#include <numbers>

namespace Pages::Frame::HomeTop::CameraCtrl {

using engine::Vector2, engine::Vector3;
using PMath::Statics;

COMPONENT(DressView)

constexpr float Pi = std::numbers::pi_v<float>;

void DressView::fields(engine::Fields& f) {
    TheaterStageCameraCtrl::fields(f);
    f("mainAnim_", mainAnim_, "Bootup");
    f("maxV_", maxV_);
    f("a_", a_);
    f("aMaxHL_", aMaxHL_);
    f("aResHL_", aResHL_);
    f("tgtPosHL_", tgtPosHL_);
    f("maxYBgn_", maxYBgn_);
    f("maxYEnd_", maxYEnd_);
    f("minYBgn_", minYBgn_);
    f("minYEnd_", minYEnd_);
    f("hPitchRate_", hPitchRate_);
    f("maxFov_", maxFov_);
    f("minFov_", minFov_);
    f("ctrlRate_", ctrlRate_);
    f("nearRise_", nearRise_);
}

// --- the flight

void DressView::HoverXY::update(float dt) {
    if (pos.y < minY || pos.y > maxY) v *= Statics::calcRateByHalfLife(aResHL, dt);
    const float rate = Statics::calcRateByHalfLife(tgtPosHL, dt);
    // Dividing by rate here and multiplying after the clamp cancel out, except near a limit, where
    // the step covers only that share of the room left. Beyond the limit the room is negative, so
    // the step leads back.
    Vector2 step = ctrlDir * maxV * (dt / rate);
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp does
    // not allow.
    step.y = std::clamp(step.y, minY - pos.y, std::max(maxY - pos.y, minY - pos.y));
    step = step * rate;
    const Vector2 error = step / dt - v;
    const Vector2 along = (step.lengthSquared() > 0.0001f ? step : error).normalized();
    if (along.lengthSquared() > 0.0001f) {
        const Vector2 across{-along.y, along.x};
        const float share = 1 - Statics::calcRateByHalfLife(aMaxHL, dt);
        const auto limited = [&](Vector2 way) {
            const float x = std::abs(way.x), y = std::abs(way.y);
            // Weighs the two accelerations by direction: with a of 6 and 4, a way along x may
            // change v by 6 * dt, a diagonal one by 5 * dt. way has length 1, so x + y is not 0.
            const float limit = (x * a.x + y * a.y) / (x + y) * dt;
            return way * std::clamp(share * dot(way, error), -limit, limit);
        };
        v += limited(along) + limited(across);
    }
    pos += v * dt;
}

// --- the player's level

static float unlocked() {
    // Gives 0 up to level 10, 0.5 at 20 and 1 from 30 on. easeOut makes 0.75 of that 0.5, so
    // between 0.63 and 0.68 MaxY is already 0.6675 at level 20.
    const auto level = int(UserStatus::Instance()->userData.Level());
    constexpr int From = DressView::REGULATION_UNLOCK_UNDER_LV, To = DressView::REGULATION_UNLOCK_OVER_LV;
    return float(std::clamp(level, From, To) - From) / float(To - From);
}
static float easeOut(float from, float to, float t) { return from + (to - from) * t * (2 - t); }

float DressView::MaxY() const { return easeOut(maxYBgn_, maxYEnd_, unlocked()); }
float DressView::MinY() const { return easeOut(minYBgn_, minYEnd_, unlocked()); }
float DressView::AvoidDirY() const { return 0.5f * (1 - unlocked()); }

// --- whom it shows

void DressView::setFocusAvatar(base::Hash actId) {
    Base::setFocusAvatar(actId);
    setFovRange(actId, 2, minFov_, maxFov_);
    const base::Hash guest =
        actId.value ? Singleton<ActressTableAccessor>::Instance()->getCollaborationId(actId) : base::Hash();
    isMiniChara_ = guest == base::hashName("collabo_001") || guest == base::hashName("collabo_002");
}

// At a height of 0.5 the usual curve gives 0.25 * 0.795, about 0.2 radians, and below 0 it stays
// at 0. For a mini character the angle passes 0 at -0.3 and turns negative below that.
float DressView::height2Pitch(float h) const {
    if (isMiniChara_) return std::atan2((h - MINI_CHARA_PITCH_PRM0) * MINI_CHARA_PITCH_PRM1, 1.f);
    return h < 0 ? 0 : h * h * hPitchRate_;
}

// --- frames

void DressView::started() {
    setFocusAvatar({});
    // Replaces whatever fields loaded, and has to come before MinY reads it below.
    minYEnd_ = -0.8f;
    if (!hoverXY_ && LookatObj()) {
        const Vector3 at = transform()->position(), target = LookatObj()->position(), way = target - at;
        defR_ = way.length();
        defYaw_ = std::atan2(-way.x, way.z);
        defPitch_ = std::atan2(way.y, std::hypot(way.x, way.z));
        defCenter_ = {target.x, at.y, target.z};
        hoverXY_ = HoverXY{.maxV = maxV_,
                           .a = a_,
                           .minY = MinY(),
                           .maxY = MaxY(),
                           .aMaxHL = aMaxHL_,
                           .aResHL = aResHL_,
                           .tgtPosHL = tgtPosHL_};
        avoidDirY_ = AvoidDirY();
    }
    Base::started();
}

void DressView::resetCamera() {
    if (!hoverXY_) return;
    Base::resetCamera();
    hoverXY_->reset();
    ctrlXSmth_.fill(0);
    ctrlYSmth_.fill(0);
    // useCamBootupAnim_ falls by one in eachUpdate, so a reset plays the animation only within the
    // first frames.
    if (useCamBootupAnim_ > 0 && mainAnim_) mainAnim_->play("Bootup", 0, 0);
}

Vector2 DressView::stepAside(Vector2 control) const {
    // Swells from 0 to 1 and back within the two seconds: with 1 second left the cosine is -1 and
    // the strength 1, and at either end it is 0.
    const float strength = 0.5f - 0.5f * std::cos((1 - avoidEntranceT_ / AVOID_ENT_MAX_T) * 2 * Pi);
    // What has to be left is the half circle centred on a quarter turn. The push leads to its
    // nearer edge: from 120 degrees, side is 30 and the camera goes on towards 180.
    const float side = Statics::normalizeRadian(defYaw_ + hoverXY_->pos.x / defR_ - Pi / 2);
    const bool isInTheWay = side > -Pi / 2 && side < Pi / 2;
    const Vector2 push{isInTheWay ? (side > 0 ? strength : -strength) : 0, 0};
    // Below level 30 a camera that hangs low is lifted as well, and the player's control is
    // dropped even outside that half circle.
    if (UserStatus::Instance()->userData.Level() < REGULATION_UNLOCK_OVER_LV && hoverXY_->pos.y < -0.2f)
        return push + Vector2{0, avoidDirY_ * strength};
    return isInTheWay ? push : control;
}

// Near by it rises, but reaches no other heights than from far away.
float DressView::height() const {
    // At 0.315 with a maxY of 0.63, half the rise is added; at the limit, none.
    const float own = hoverXY_->pos.y, end = own < 0 ? hoverXY_->minY : hoverXY_->maxY;
    return own + rise() * std::clamp(1 - own / end, 0.f, 1.f);
}

void DressView::eachUpdate() {
    Base::eachUpdate();
    if (!isShown() || !hoverXY_) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    --useCamBootupAnim_;
    const float fov = Camera()->fieldOfView();
    Vector2 control{ctrlRate_.x * dragTtl_.x * fov * Camera()->aspect() / float(engine::Screen::width()),
                    ctrlRate_.y * dragTtl_.y * fov / float(engine::Screen::height())};
    if (control.length() > 1) control = control.normalized();
    avoidEntranceT_ -= dt;
    if (avoidEntranceT_ > 0) control = stepAside(control);
    ctrlXSmth_.addSample(control.x);
    ctrlYSmth_.addSample(control.y);
    hoverXY_->ctrlDir = {ctrlXSmth_.Average(), ctrlYSmth_.Average()};
    hoverXY_->update(dt);

    // pos.x is a length along the circle: 3 metres at a radius of 2 are 1.5 radians.
    const float way = hoverXY_->pos.x / defR_, angle = defYaw_ + way;
    transform()->setPlace(defCenter_ + Vector3{std::sin(angle) * defR_, height(), -std::cos(angle) * defR_},
                          engine::Quaternion::euler((height2Pitch(hoverXY_->pos.y) - defPitch_) * Statics::ToDegrees,
                                                    (defYaw_ - way) * Statics::ToDegrees, 0));
}

void DressView::updateCameraHUD(float dt, CameraHUD::Root& hud) {
    if (!hoverXY_) return;
    const float most = height2Pitch(MaxY()) * Statics::ToDegrees + 2.1f;
    // The core fills in the height as the camera's own y, so the limits here need defCenter_.y
    // added.
    updateCameraHUDCore(
        dt, hud,
        {.yaw = {.value = hoverXY_->pos.x * Statics::ToDegrees, .shakeOfs = hoverXY_->v.x * -0.2f},
         .pitch = {.value = height2Pitch(hoverXY_->pos.y) * Statics::ToDegrees, .min = -most, .max = most},
         .height = {.min = MinY() + defCenter_.y - 0.03f, .max = MaxY() + defCenter_.y + 0.03f}});
}

}
