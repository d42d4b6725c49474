/*
 * Draws what a mirror shows, with a second camera placed where the first one is reflected to.
 * eachLateUpdate copies the lens and sets the reflected place, and beforeCulling flips the
 * picture, because a rotation alone cannot swap left and right. FxCamera stands apart from this
 * and only switches one camera on and off with another.
 */
#include "screens/home/cameras/MirrorCamera.h"
#include "engine/Transform.h"
#include "screens/gacha/view/Stage.h"
#include "screens/home/cameras/CameraCtrl.h"

namespace Pages::Frame::HomeTop::CameraCtrl {

using engine::Matrix4, engine::Quaternion, engine::Vector3;

COMPONENT(MirrorCamera)
COMPONENT(FxCamera)

void MirrorCamera::fields(engine::Fields& f) {
    f("orgCamera_", orgCamera_);
    f("myCamera_", myCamera_);
    f("mirrorTrans_", mirrorTrans_);
    f("mirrorDir_", mirrorDir_);
    f("isValid", isValid);
}

Quaternion MirrorCamera::makeQuaByElemental(Vector3 up, Vector3 forward, Vector3 toUp, Vector3 toForward) {
    constexpr float Opposite = -0.999998f;
    // Between opposite directions the shortest turn has no definite axis, so a half turn about a
    // given one is used.
    const Quaternion ahead =
        dot(forward, toForward) < Opposite ? Quaternion::about(up, 180) : Quaternion::fromTo(forward, toForward);
    const Vector3 turnedUp = ahead * up;
    // turnedUp and toUp both stand at right angles to toForward, so this second turn leaves the
    // direction ahead as it is.
    const Quaternion upright =
        dot(turnedUp, toUp) < Opposite ? Quaternion::about(toForward, 180) : Quaternion::fromTo(turnedUp, toUp);
    return upright * ahead;
}

void MirrorCamera::eachLateUpdate() {
    if (!myCamera_ || !mirrorTrans_) return;
    const bool isUsed = isValid && orgCamera_ && orgCamera_->object()->isActiveInHierarchy();
    // The mirror's object is active only while the second camera is off.
    mirrorTrans_->object()->setActive(!isUsed);
    myCamera_->setEnabled(isUsed);
    if (!isUsed) return;
    myCamera_->setFieldOfView(orgCamera_->fieldOfView());
    myCamera_->setNearPlane(orgCamera_->nearPlane());
    myCamera_->setFarPlane(orgCamera_->farPlane());
    myCamera_->setViewport(orgCamera_->viewport());
    // Needs mirrorDir_ at length 1: with (0, 1, 0), the vector (1, 2, 3) becomes (1, -2, 3).
    const auto reflected = [n = mirrorDir_](Vector3 v) { return v - 2 * dot(v, n) * n; };
    const engine::Transform& source = *orgCamera_->transform();
    const Vector3 mirror = mirrorTrans_->position();
    myCamera_->transform()->setPlace(
        mirror + reflected(source.position() - mirror),
        makeQuaByElemental(Vector3::up(), Vector3::forward(), reflected(source.up()), reflected(source.forward())));
}

void MirrorCamera::beforeCulling() {
    if (!myCamera_) return;
    // Without the resets, the flip would be applied to a projection that is flipped already, and
    // undo it.
    myCamera_->resetView();
    myCamera_->resetProjection();
    Matrix4 flipped;
    flipped(0, 0) = -1;
    Matrix4 projection = myCamera_->projection() * flipped;
    if (camShifter_) projection = projection * camShifter_->getRotMatrix(true);
    myCamera_->setProjection(projection);
}

void FxCamera::fields(engine::Fields& f) {
    f("srcCam_", srcCam_);
    f("dstCam_", dstCam_);
}

void FxCamera::eachLateUpdate() {
    if (dstCam_)
        dstCam_->setEnabled(srcCam_ && srcCam_->Camera() && srcCam_->Camera()->object()->isActiveInHierarchy());
}

}
