#include "screens/home/Drone.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "math/Statics.h"
#include <cmath>

namespace Pages::Frame::HomeTop::Drone {

using engine::Quaternion, engine::Vector3;

COMPONENT(Body)
COMPONENT(Handler)

void Handler::fields(engine::Fields& f) {
    f("targetCam_", targetCam_);
    f("bodyTemplate_", bodyTemplate_);
}
void Handler::started() {
    if (body_ || !bodyTemplate_ || !targetCam_) return;
    body_ = engine::instantiate(bodyTemplate_, transform());
    body_->setup(targetCam_);
}

void Body::fields(engine::Fields& f) {
    f("rollingRate_", rollingRate_);
    f("posHL_", posHL_);
}

void Body::setup(engine::Camera* targetCam) {
    tgtTrans_ = targetCam->transform();
    lastPos_ = tgtTrans_->position();
    lastRot_ = tgtTrans_->rotation();
    transform()->setPlace(lastPos_, lastRot_);
}

static Vector3 aheadOf(Quaternion rotation) {
    Vector3 ahead = rotation * Vector3::forward();
    ahead.y = 0;
    return ahead.normalized();
}

void Body::eachUpdate() {
    const float dt = engine::Time::delta();
    if (!tgtTrans_ || dt <= 0) return;
    const float kept = PMath::Statics::calcRateByHalfLife(posHL_, dt);
    const Vector3 target = tgtTrans_->position(), moved = target - lastPos_;
    const Vector3 ahead = aheadOf(tgtTrans_->rotation()), lastAhead = aheadOf(lastRot_);
    const Vector3 right = cross(Vector3::up(), ahead), lastRight = cross(Vector3::up(), lastAhead);
    vSmpl_.addSample(Vector3{dot(moved, (lastRight + right) * 0.5f), moved.y, dot(moved, (lastAhead + ahead) * 0.5f)} /
                     dt);
    const Vector3 speed = vSmpl_.Average();

    Quaternion rotation = Quaternion::euler(0, std::atan2(ahead.x, ahead.z) * 57.29578f, 0);
    const float squared = speed.x * speed.x + speed.z * speed.z;
    if (squared > 1e-9f)
        rotation = rotation * Quaternion::about(Vector3{speed.z, 0, -speed.x}.normalized(),
                                                rollingRate_ * std::pow(squared, 0.2f));
    lastPos_ = target * (1 - kept) + lastPos_ * kept;
    lastRot_ = rotation;
    transform()->setPlace(lastPos_, lastRot_);
}

}
