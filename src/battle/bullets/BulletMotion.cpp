// How bullets fly, and where to.
#include "battle/Util.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/BulletManager.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/MathUtil.h"
#include "engine/Transform.h"
#include "engine/drawing/RibbonTrail.h"
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

// Pools stand at the origin, so a bullet's own place is its place in the world.
Vector3 BulletBase::getPosition() const { return transform()->localPosition(); }
void BulletBase::place(Vector3 position) { transform()->setLocalPosition(position); }

// With a bulletCollider_ the start comes from the collider; without one it is the place updateMove
// noted before the step.
Vector3 BulletBase::getPrevPosition() const {
    return bulletCollider_ ? bulletCollider_->getColliderStart() : prevPosition_;
}

void BulletBase::updateMove(float dt, float deltaRatio) {
    // updateStraight sets this flag with the last step. Ending one tick later lets the collider
    // still cover that step.
    if (isRangeOver_) return toFinish();
    // Must be noted before the move, as updateSatellite derives its facing from the difference.
    prevPosition_ = getPosition();
    if (!params_->contactAttack) hitDirectionBase_ = getPrevPosition();
    if (isMove_) {
        vanishIfNeeded();
        switch (flight_.typeId) {
        case Type::Simple:
        case Type::Homing:
        case Type::Orthogonal: updateStraight(deltaRatio); break;
        case Type::GhostTarget: updateGhostTarget(deltaRatio); break;
        case Type::Satellite: updateSatellite(dt); break;
        default: break;
        }
        // After the move, so that the collider is given the new place.
        if (bulletCollider_) bulletCollider_->update(getPosition());
    }
    if (isFirstUpdate_ && piTrail_) piTrail_->restart();
}

// --- straight on

void BulletBase::updateStraight(float deltaRatio) {
    // The order matters: homing turns direction_, face() shows that turn, and only then does the
    // bullet move along it.
    updateCorrect(deltaRatio);
    face();
    // A negative accel brakes from accelStart on. A speed of 1 with -0.5 per frame reaches 0 on
    // the second frame, and the bullet ends without moving.
    if (processTime_ >= flight_.accelStart)
        flight_.speed = std::min(flight_.speed + flight_.accel * deltaRatio, flight_.speedMax);
    if (flight_.speed <= 0) return toFinish();

    const auto* bullets = BulletManager::Instance();
    float step = flight_.speed * deltaRatio;
    if (bullets && bullets->UseFasterBullet()) step *= 2.5f;
    // Shortens the last step to end exactly at the range. With a rangeMax of 10, 9.5 flown and a
    // step of 1, only 0.5 is moved.
    if (moveDistance_ + step > flight_.rangeMax) {
        step = flight_.rangeMax - moveDistance_;
        isRangeOver_ = true;
    }
    place(getPosition() + direction_ * step);
    moveDistance_ += step;
    if (flight_.typeId == Type::Orthogonal) updateOrthogonal(getPosition(), transform()->localRotation());
}

// Looks where it flies. It rolls with each tick, however long that takes.
void BulletBase::face() {
    // Without a roll the rotation is rebuilt only after direction_ has changed, and the exchange
    // uses up that mark. Code that turns the bullet must set isTurned_, or its look will lag
    // behind its flight.
    if (params_->angle == 0 && !std::exchange(isTurned_, false)) return;
    Quaternion rotation = Quaternion::look(direction_) * fixedRotation_;
    if (params_->angle != 0) {
        // Wraps the roll so it does not grow without end: 350 and 20 give 10.
        roll_ = std::fmod(roll_ + params_->angle, 360.f);
        rotation = rotation * Quaternion::about(Vector3::forward(), roll_);
    }
    transform()->setLocalRotation(rotation);
}

// Ends beside its target, on its own line.
void BulletBase::updateOrthogonal(Vector3 position, Quaternion rotation) {
    if (!targetBase_) return;
    // The point lies satelliteRadius away from the target along the bullet's own forward axis, so
    // a negative radius puts it on the near side.
    const Vector3 beside = targetBase_->transform()->position() + rotation * Vector3(0, 0, params_->satelliteRadius);
    Vector3 end;
    if (!MathUtil::isOverOrthogonalLineXZ(position, rotation, beside, end)) return;
    // Puts the bullet back on the point found, since a long step may have carried it past.
    place(end);
    toFinish();
}

// --- homing

void BulletBase::updateCorrect(float deltaRatio) {
    // Goes from Ready to Active within the same tick, so the first turn happens as soon as
    // correctStart is reached.
    if (correctState_ == CorrectState::Ready && processTime_ >= flight_.correctStart)
        correctState_ = CorrectState::Active;
    if (correctState_ != CorrectState::Active) return;
    if (!checkCorrect()) {
        correctState_ = CorrectState::Finish; // for good
        return;
    }
    // The pull toward the target grows with time, up to correctMax.
    flight_.correctRatio = std::min(flight_.correctRatio + flight_.correctAdd * deltaRatio, flight_.correctMax);
    const Vector3 toTarget = (targetBase_->transform()->position() - getPosition()).normalized();
    // At a ratio of 0.1 and one frame, the direction moves a tenth of the way to the target.
    // Blending two unit vectors gives a shorter one, hence the normalizing.
    Vector3 direction = engine::lerp(direction_, toTarget, flight_.correctRatio * deltaRatio).normalized();
    if (flight_.correctAngleMax > 0) {
        // The limit is in degrees per frame; 0 means none. Three degrees over two frames allow
        // six. Beyond 180 the cosine would rise again and the comparison below would go wrong,
        // hence the cap.
        const float most = std::min(flight_.correctAngleMax * deltaRatio, 180.f) * float(M_PI / 180);
        const float along = std::cos(most);
        if (dot(direction_, direction) < along) {
            // The part of toTarget at right angles to the flight. Cosine along and sine aside then
            // give a unit vector turned by exactly the permitted angle.
            Vector3 aside = (toTarget - direction_ * dot(direction_, toTarget)).normalized();
            if (aside == Vector3()) aside = Quaternion::look(direction_) * Vector3::right(); // straight back
            direction = direction_ * along + aside * std::sin(most);
        }
    }
    direction_ = direction;
    isTurned_ = true;
}

// updateCorrect and checkCorrectRange use targetBase_ without a test of their own and rely on this
// one, so the range check has to stay behind the unit check.
bool BulletBase::checkCorrect() const {
    if (isHit_ || flight_.typeId != Type::Homing) return false;
    const UnitBase* unit = targetBase_ ? targetBase_->getUnitBase() : nullptr;
    return unit && unit->isAlive && checkCorrectTime() && checkCorrectRange();
}

bool BulletBase::checkCorrectTime() const {
    // A correctTime of 0 sets no limit. With a start of 0.5 and a time of 2, homing ends at 2.5.
    return flight_.correctTime == 0 || processTime_ < flight_.correctStart + flight_.correctTime;
}

// Who steps aside in time shakes it off.
bool BulletBase::checkCorrectRange() const {
    float range = flight_.correctEndRange;
    // Here 0 switches the whole check off, including the target's own cancel ranges.
    if (range == 0) return true;
    if (const UnitMoveCtrl* move = getTargetMoveCtrl()) {
        // The ranges can only widen the distance at which homing stops. With a correctEndRange of
        // 2 and a cancel range of 5, a stepping target is lost from 5 on.
        if (move->isStep()) range = std::max(range, move->getCorrectCancelRange());
        range = std::max(range, move->getCorrectCancelRangeForSkill());
    }
    return (targetBase_->transform()->position() - getPosition()).lengthSquared() > range * range;
}

UnitMoveCtrl* BulletBase::getTargetMoveCtrl() const {
    const UnitBase* unit = targetBase_ ? targetBase_->getUnitBase() : nullptr;
    return unit ? unit->MoveCtrl() : nullptr;
}

// --- to a point, at the end of its life

void BulletBase::updateGhostTarget(float deltaRatio) {
    face();
    // Counts the remaining life in sixtieths of a second, the unit in which deltaRatio and speed
    // are measured.
    const float rest = flight_.lifeTime - processTime_, frames = rest * 60;
    const Vector3 way = ghostTargetPosition_ - getPosition();
    if (rest <= 0) {
        place(ghostTargetPosition_);
        return toFinish();
    }
    if (frames < deltaRatio) { // the last step: more of the same would lead far away
        place(ghostTargetPosition_);
        moveDistance_ += way.length();
    } else {
        Vector3 velocity = direction_ * flight_.speed;
        // Steers with the constant acceleration that covers the way in the frames left, 2 * (way -
        // v * n) / n². With 30 to go straight ahead, a speed of 1 and 20 frames, that is 2 * 10 /
        // 400, or 0.05 per frame.
        velocity += (way - velocity * frames) * (2 / (frames * frames) * deltaRatio);
        direction_ = velocity.normalized();
        isTurned_ = true;
        // The cap may leave the bullet short of its point; the last step places it there
        // regardless.
        flight_.speed = std::min(velocity.length(), flight_.speedMax);
        if (flight_.speed <= 0) return toFinish();
        const float step = flight_.speed * deltaRatio;
        place(getPosition() + direction_ * step);
        moveDistance_ += step;
    }
    // With a correctEndRange of 0 this is never true, and the bullet ends when its life has run
    // out.
    if (distance(getPosition(), ghostTargetPosition_) < flight_.correctEndRange) toFinish();
}

// --- around a node

void BulletBase::setupSatellite() {
    if (!ownerUnit_) return;
    satelliteNode_ = Util::FindChildTrans(ownerUnit_->transform(), params_->satelliteNode);
    // If the node is not found, an attached bullet ends with its first updateSatellite.
    if (satelliteNode_) {
        followSatelliteNode();
        satelliteAngle_ = params_->satelliteAngleStart;
    }
    satelliteFirst_ = true;
}

// Needs satelliteNode_ to be set. The offset turns with the node.
void BulletBase::followSatelliteNode() {
    satelliteRotate_ = satelliteNode_->rotation();
    satelliteCenter_ = satelliteNode_->position() + satelliteRotate_ * params_->satelliteOffset;
}

void BulletBase::updateSatellite(float dt) {
    flight_.speed = std::min(flight_.speed + flight_.accel, flight_.speedMax);
    // An unattached bullet goes on circling the place where the node stood at setup.
    if (params_->satelliteAttach) {
        if (!satelliteNode_) return toFinish();
        followSatelliteNode();
    }
    // Turns about the forward axis first, then tilts that axis onto satelliteAxis. With the axis
    // forward, a radius of 2 and an angle of 90, the offset (2, 0, 0) becomes (0, 2, 0).
    const Quaternion turn = Quaternion::fromTo(Vector3::forward(), params_->satelliteAxis) *
                            Quaternion::about(Vector3::forward(), satelliteAngle_);
    place(satelliteCenter_ + satelliteRotate_ * (turn * Vector3(params_->satelliteRadius, 0, 0)));
    if (std::exchange(satelliteFirst_, false) && bulletCollider_) setupCollider(); // not from where it was fired
    // Advanced after placing, so the first place is at satelliteAngleStart. Speed means turns per
    // second here: 0.5 gives 180 degrees in a second.
    satelliteAngle_ += flight_.speed * 360 * dt;
    if (satelliteAngle_ >= 360) satelliteAngle_ = std::fmod(satelliteAngle_, 360.f);
    // Without any movement there is no direction to look in, so the rotation stays.
    if (const Vector3 way = getPosition() - prevPosition_; way.lengthSquared() > 0)
        transform()->setLocalRotation(Quaternion::look(way));
}

// --- aimed

Vector3 BulletBase::CalcDeviationForward(const Aim& aim) const {
    if (!BulletTypeHelper::isEnableAdjustForwardToTarget(flight_.typeId)) return aim.forward;
    // An accelerating bullet is led by its top speed, as if it had that from the start.
    const float speed = flight_.accel > 0 ? flight_.speedMax : flight_.speed;
    return aimAt(aim, aim.target->transform()->position(), speed, aim.deviation);
}

Vector3 BulletBase::CalcDeviationForwardShake(const Aim& aim, Vector3 shakeOffset) const {
    if (flight_.typeId != Type::Simple) return aim.forward;
    // Always asks for the meeting point, but aimAt counts the target as standing still unless
    // aim.deviation is set.
    return aimAt(aim, aim.target->transform()->position() + shakeOffset, flight_.speed, true);
}

// Needs a target when isLed is set. If no meeting point is found, the shot keeps its forward
// direction.
Vector3 BulletBase::aimAt(const Aim& aim, Vector3 point, float speed, bool isLed) {
    if (isLed) {
        const UnitBase* unit = aim.target->getUnitBase();
        const Vector3 move = unit && aim.deviation ? unit->getMoveVector().normalized() : Vector3();
        const float moveSpeed = unit && aim.deviation ? unit->getMoveScale() : 0;
        Vector3 meeting;
        if (!MathUtil::CalcDeviationPosition(meeting, aim.nodePosition, speed, point, move, moveSpeed))
            return aim.forward;
        point = meeting;
    }
    const Vector3 way = point - aim.nodePosition;
    // A limit of 360 or more skips the measuring, and an angle of 0 then passes the test below.
    const float angle = aim.limitAngle >= 360 ? 0 : engine::angle(aim.forward, way);
    // Beyond the limit, the aim goes only a share of the way: a limit of 30 at an angle of 60
    // blends half and half. Otherwise the result has the full length to the point and is not
    // normalized.
    return angle > aim.limitAngle ? engine::lerp(aim.forward, way.normalized(), aim.limitAngle / angle) : way;
}
