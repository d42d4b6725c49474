/*
 * Decides whether a camera sees a character's hip from too far below. reset takes the hip node and
 * the costume's two limit angles, refreshHipTrans copies the node's place and turn, and
 * isHipVisible measures against those copies, so they have to be refreshed after a change of pose.
 * A camera that is low enough also leaves four corner points in CurHipSquare, whether or not they
 * then prove to be in view.
 */
#include "avatar/HipGuard.h"
#include "avatar/BlendingParts.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include <cmath>
#include <numbers>

namespace Common::Avatar {

using engine::Vector2, engine::Vector3;

static constexpr float Pi = std::numbers::pi_v<float>;

void HipGuard::reset(const MirelAvatarProvider& provider) {
    const engine::Animator* animator = provider.BodyAnimator();
    const engine::Object* hip = animator ? animator->object()->findDeep("Body_1_hip") : nullptr;
    hipTrans_ = hip ? hip->transform() : nullptr;
    refreshHipTrans();
    const std::string costume = provider.Body() ? provider.Body()->Id : "";
    const auto table = Singleton<Costume_BaseTableAccessor>::Instance();
    pitchFront_ = table->getHipPitchF(costume);
    pitchBack_ = table->getHipPitchB(costume);
}

bool HipGuard::IsActive() const { return hipTrans_ && hipTrans_->object()->isActiveInHierarchy(); }

void HipGuard::refreshHipTrans() {
    if (!hipTrans_) return;
    HipWRot = hipTrans_->rotation();
    // The hip's own x axis serves as up, so this point lies 0.07 below the joint.
    HipWPos = hipTrans_->position() + HipWRot * Vector3(-0.07f, 0, 0);
}

float HipGuard::getHipPitch(float theta) const {
    // Brings the angle into one turn around 0, so that its share of Pi runs from 0 in front to 1
    // behind. 1.5 Pi becomes -0.5 Pi, a share of 0.5, and the limit is midway between the two.
    theta = theta >= 0 ? std::fmod(theta + Pi, 2 * Pi) - Pi : Pi - std::fmod(Pi - theta, 2 * Pi);
    return engine::lerp(pitchFront_, pitchBack_, std::abs(theta / Pi)) * Pi / 180;
}

bool HipGuard::isHipVisible(const engine::Camera& camera) {
    if (!IsActive()) return false;
    const engine::Transform& eye = *camera.transform();
    const Vector3 up = HipWRot * Vector3(1, 0, 0), across = HipWRot * Vector3(0, 1, 0),
                  back = HipWRot * Vector3(0, 0, -1);
    const Vector3 way = HipWPos - eye.position();
    const float a = dot(way, across), b = dot(way, back);
    // The left side is how steeply the line of sight climbs, positive for a camera below the hip.
    // For an eye right in front, a is 0 and b positive, which makes the angle around her 0.
    if (std::atan2(dot(way, up), std::sqrt(b * b + a * a)) <= getHipPitch(std::atan2(-a, b))) return false;

    const auto corner = [&](float side, float behind) {
        return ((across * side + back * 0.02f) + back * behind) + HipWPos;
    };
    HipSquare square{.wpLF = corner(0.06f, -0.15f),
                     .wpRF = corner(-0.06f, -0.15f),
                     .wpLB = corner(0.1f, 0.13f),
                     .wpRB = corner(-0.1f, 0.13f)};
    const Vector3 corners[] = {square.wpLF, square.wpRF, square.wpLB, square.wpRB};
    Vector2* places[] = {&square.spLF, &square.spRF, &square.spLB, &square.spRB};
    for (int i = 0; i < 4; ++i) {
        // From pixels of the camera's picture to those of the screen: a picture 960 wide on a
        // screen of 1920 doubles x.
        const Vector3 at = camera.worldToScreen(corners[i]);
        *places[i] = {at.x * float(engine::Screen::width()) / float(camera.pixelWidth()),
                      at.y * float(engine::Screen::height()) / float(camera.pixelHeight())};
    }
    square.spTop = square.spBtm = square.spLF;
    for (int i = 1; i < 4; ++i) {
        if (places[i]->y > square.spTop.y) square.spTop = *places[i];
        if (places[i]->y <= square.spBtm.y) square.spBtm = *places[i];
    }
    CurHipSquare = square;

    constexpr float Slack = 1.05f;
    const float pitch = camera.fieldOfView() * 0.5f * Pi / 180, yaw = camera.aspect() * pitch;
    // One corner within the view is enough. At 60 degrees and an aspect of 1.5 the limits are 31.5
    // degrees up or down and 47.25 to the sides.
    return std::any_of(std::begin(corners), std::end(corners), [&](Vector3 at) {
        const Vector3 d = (at - eye.position()).normalized();
        const float ahead = dot(d, eye.forward());
        return std::atan2(std::abs(dot(d, eye.up())), ahead) < pitch * Slack &&
               std::atan2(std::abs(dot(d, eye.right())), ahead) < yaw * Slack;
    });
}

}
