/*
 * Turns finger and key input into pitch, yaw and zoom of a camera, and hands the pan to the
 * derived class. Each update refreshes the finger state, picks one source of input, steps the
 * soft-limited range and writes the result to the pivot and the field of view. Samples of the drag
 * speed are collected in rotSmth, so that the view keeps turning after a release. setup has to
 * come before begin, which builds the limits from the settings.
 */
#include "screens/hangar/CamCtrlCore.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include <cmath>

namespace Pages::Frame::Hanger {

using engine::Input, engine::Key, engine::Vector2, engine::Vector3;

constexpr float Radian = float(M_PI) / 180;

CamCtrlCore::CamCtrlCore() { rotSmth.fill({}); }

// Zoom as a scale that grows as the view narrows: 90 degrees give 1, 60 give about 1.73. Fov is
// the inverse.
float CamCtrlCore::deg2Scale(float deg) { return 1 / std::tan(deg * Radian / 2); }
float CamCtrlCore::Fov() const { return rotMvbl ? 2 * std::atan(1 / rotMvbl->pos.z) / Radian : 0; }

void CamCtrlCore::begin(engine::Camera* camera, engine::Transform* transform, float distance) {
    cam = camera;
    camTrans = transform;
    camPosZ = distance;
    fInput.reset();
    rolling = 0;
    const Setting& s = setting_;
    // The widest view has the smallest scale, so fovMax gives the lower limit and fovMin the upper
    // one. The margins are differences of scales as well: for 70 degrees and 20 more, about 1.43 -
    // 1 = 0.43.
    const float far = deg2Scale(s.fovMax), near = deg2Scale(s.fovMin), pitchMargin = s.pitchOVLM * Radian;
    // The yaw is wrapped in each step, so its limits never hold it.
    rotMvbl = std::make_unique<PMath::SmoothLimitedRangeMovableVector3>(
        Vector3{s.pitchMin * Radian, -10, far}, Vector3{s.pitchMax * Radian, 10, near},
        Vector3{pitchMargin, 0, far - deg2Scale(s.fovMax + s.fovOVLMMax)},
        Vector3{pitchMargin, 0, deg2Scale(s.fovMin - s.fovOVLMMin) - near}, s.rotHL, s.rotSnapTL);
    const Vector3 angles = camTrans->localAngles();
    // The angles are wrapped first, so that a pitch of 350 degrees counts as -10 and falls within
    // the limits.
    rotMvbl->pos = {PMath::Statics::normalizeRadian(angles.x * Radian),
                    PMath::Statics::normalizeRadian(angles.y * Radian), deg2Scale(cam->fieldOfView())};
    rotSmth.fill({});
}

Vector2 CamCtrlCore::rolled(Vector2 v) const {
    const float c = std::cos(rolling), s = std::sin(rolling);
    return {c * v.x - s * v.y, s * v.x + c * v.y};
}

CamCtrlCore::Move CamCtrlCore::readKeys(Vector2 way, float zoomWay, float dt) const {
    // The time held is 0 in the first frame and the rate reaches 1 after a little over a second,
    // where panning and zooming have their full speed.
    const float rate = engine::clamp01(keyPressedTLen_ - 1.f / 43); // slow at first
    return {.turn = {},
            .pan = rolled(way * (PMath::NTweener::easeOutQuad(0.04f, 2.7f, rate) * Fov() * dt)),
            .zoom = PMath::NTweener::easeOutQuad(0.07f, 2.5f, rate) * zoomWay * rotMvbl->pos.z * dt};
}

// A drag counts before a pinch, and both before keys.
std::optional<CamCtrlCore::Move> CamCtrlCore::readInput(float dt) {
    const float height = float(engine::Screen::height());
    const Vector2 way{float(Input::key(Key::LeftArrow)) - float(Input::key(Key::RightArrow)),
                      float(Input::key(Key::DownArrow)) - float(Input::key(Key::UpArrow))};
    const bool isOut = Input::key(Key::LeftControl) || Input::key(Key::RightControl);
    const bool isIn = Input::key(Key::LeftShift) || Input::key(Key::RightShift);
    const float zoomWay = isOut ? -1 : isIn ? 1 : 0;
    const bool areKeysHeld = way.x != 0 || way.y != 0 || zoomWay != 0;
    std::optional<Move> move;
    if (fInput.IsLastDragged) {
        // Measured in screen heights, so a drag turns equally far at each resolution. Moving up or
        // down changes the pitch, sideways the yaw.
        const Vector2 d = (fInput.LastDraggedParam.dstPos - fInput.LastDraggedParam.srcPos) * (1 / height);
        move = {.turn = rolled({-d.y, d.x}) * (setting_.rotSpd * Radian), .pan = {}};
        // Stored as speed per second, since frames differ in length; a dt of 0 would divide by
        // zero.
        rotSmth.addSample(dt > 0 ? move->turn * (1 / dt) : Vector2());
    } else if (fInput.IsLastPinched) {
        const auto& pinch = fInput.LastPinchedParam;
        // The pan is in degrees of view, so it slows down when zoomed in. The zoom is a
        // difference: a scale of 1.1 at a zoom of 2 adds 0.2.
        move = {.turn = {},
                .pan = rolled((pinch.dstPos - pinch.srcPos) * (Fov() / height)),
                .zoom = rotMvbl->pos.z * (pinch.scale - 1)};
        // Forgets the drag before it, or a release after the pinch would set the view turning.
        rotSmth.fill({});
    } else if (areKeysHeld) {
        move = readKeys(way, zoomWay, dt);
        rotSmth.fill({});
    }
    // Counted after readKeys and reset once no key is held, so each new press starts slowly.
    keyPressedTLen_ = areKeysHeld ? keyPressedTLen_ + dt : 0;
    return move;
}

bool CamCtrlCore::update(float dt, bool fingerIsInArea) {
    fInput.update(fingerIsInArea);
    std::optional<Vector2> pan;
    bool isUsed = true;
    if (fInput.IsLastTapped) { // let go: it turns on
        const Vector2 speed = rotSmth.Average();
        // Set directly on the range, past updateRotMovable, so rotScaling has to be applied here.
        // The zoom gets no speed and doesn't run on.
        rotMvbl->Speed(rotScaling({speed.x, speed.y, 0}));
        rotSmth.fill({});
        updateRotMovable(dt, {});
    } else if (const auto move = readInput(dt)) {
        updateRotMovable(dt, Vector3{move->turn.x, move->turn.y, move->zoom});
        pan = move->pan;
    } else {
        updateRotMovable(dt, {});
        isUsed = false;
    }
    // Called without input too, with an empty pan, so that the derived class can let its range
    // settle.
    updatePosMovable(dt, pan);
    rotMvbl->pos.y = PMath::Statics::normalizeRadian(rotMvbl->pos.y);
    camTrans->setLocalAngles(Vector3{rotMvbl->pos.x, rotMvbl->pos.y, rolling} * (1 / Radian));
    cam->setFieldOfView(Fov());
    return isUsed;
}

void CamCtrlCore::updateRotMovable(float dt, std::optional<Vector3> dRot) {
    rotMvbl->update(dt, dRot ? rotScaling(*dRot) : Vector3(), !dRot);
}

}
