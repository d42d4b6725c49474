/*
 * Stretches a capsule over the way a bullet has just flown, so that a fast one can't skip a target
 * between two frames. update() shifts the last three positions, lays the capsule from the older
 * end to the newest and lets a linked setoff collider follow. Touches go on to the bullet until
 * free() cuts the links. setAttribute() belongs before setup(), which hands the attribute to the
 * setoff collider.
 */
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

COMPONENT(BulletCollider)

void BulletCollider::fields(engine::Fields& f) {
    f("capsule_", capsule_);
    f("body_", body_);
    f("baseRatio_", baseRatio_);
    f("autoFreeTimeLimit_", autoFreeTimeLimit_);
}

void BulletCollider::setup(BulletBase* bullet, Vector3 position, float radius, bool useSetoffCollider) {
    bulletBase_ = bullet;
    // All three start alike, or the first sweep would reach back to stale positions.
    current_ = prev_ = last_ = position;
    radius_ = radius;
    scale_ = 1;
    insideCheckTimer_ = 0;
    // A bullet that is placed twice keeps the one that it has.
    if (!useSetoffCollider || setoffCollider_ || !BulletManager::Instance()) return;
    setoffCollider_ = BulletManager::Instance()->allocSetoffCollider();
    if (!setoffCollider_) return;
    setoffCollider_->setup(this, attribute_);
    setoffCollider_->setLinkBullet(bullet);
    setoffCollider_->setDeleteType(bullet->getSetoffDeleteType());
}

void BulletCollider::setAttribute(CollisionAttributeType attribute) {
    attribute_ = attribute;
    object()->setLayer(CollisionAttribute::convertLayerId(attribute));
}

void BulletCollider::update(Vector3 position) {
    last_ = prev_;
    prev_ = current_;
    current_ = position;
    // Must come before the rest: once freed, the collider is no longer this bullet's to move. The
    // test uses the rear end from the previous update.
    if (autoFree()) return;
    basePosition_ = calcBasePosition();

    const Vector3 way = current_ - basePosition_;
    const float length = way.length(), radius = scale_ * radius_;
    // The limit is relative: at length 2, a change of up to 0.0002 keeps the old rotation.
    if ((way - way_).lengthSquared() > 1e-8f * way.lengthSquared()) { // most fly straight on
        way_ = way;
        rotation_ = Quaternion::look(way);
    }
    // The round ends surround both points: length 3 and radius 0.5 give centre 1.5 and height 4,
    // so from -0.5 to 3.5.
    capsule_->setCentre({0, 0, length / 2});
    capsule_->setRadius(radius);
    capsule_->setHeight(length + 2 * radius);
    transform()->setLocal(basePosition_, rotation_, transform()->localScale()); // its pool stands at the origin
    if (setoffCollider_) setoffCollider_->followSweep(*capsule_, basePosition_, rotation_, transform()->localScale());
    // Only now does the shape fit; switched on earlier, it would touch things at its old place.
    if (std::exchange(enableRequest_, false)) capsule_->setEnabled(true);
}

Vector3 BulletCollider::calcBasePosition() const { return engine::lerp(prev_, last_, baseRatio_); }

void BulletCollider::setEnable(bool enable) {
    enableRequest_ = enable;
    capsule_->setEnabled(false);
}

void BulletCollider::addSetoffCollider(SetoffCollider* collider) { setoffCollider_ = collider; }

// --- at the end

bool BulletCollider::checkInsideArea(Vector3 position) const {
    // Height doesn't count, and without a UnitManager everywhere is inside.
    const float radius = UnitManager::Instance() ? UnitManager::Instance()->MovableRadius : INFINITY;
    return position.x * position.x + position.z * position.z <= radius * radius;
}

// An enemy's bullet that leaves the field can't hit anybody any more.
bool BulletCollider::autoFree() {
    if (attribute_ != CollisionAttributeType::EnemyBullet) return false;
    if (checkInsideArea(basePosition_)) {
        insideCheckTimer_ += Common::AppTime::DeltaTime();
        return false;
    }
    // The timer sums up the time spent inside, so a bullet fired from outside isn't freed before
    // it has been in the field that long.
    if (insideCheckTimer_ < autoFreeTimeLimit_) return false;
    free();
    return true;
}

void BulletCollider::free() {
    // Each link is emptied before its call, so a callback that comes back here finds it null.
    if (auto* setoff = std::exchange(setoffCollider_, nullptr).get()) setoff->freeRequest();
    enableRequest_ = false;
    if (BulletManager::Instance()) BulletManager::Instance()->freeCollider(this);
    if (auto* bullet = std::exchange(bulletBase_, nullptr).get()) bullet->onFreeCollider();
}

void BulletCollider::triggerBegins(engine::Collider& other) {
    if (bulletBase_) bulletBase_->onHitCollider(other, BulletBase::calcHitPosition(last_, other));
}
