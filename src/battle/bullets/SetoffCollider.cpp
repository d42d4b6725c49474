/*
 * Runs a capsule that meets bullets and decides what becomes of them. Each setup goes through
 * begin(), which clears what the last use left, and then gives the capsule its place and form.
 * update() counts the time down and follows an attached transform, until free() cuts the ties to
 * bullets and hands the collider back to the BulletManager. Touches arrive through triggerBegins()
 * or straight at hit(), which counts the bullet and may end it, throw it back or take its damage.
 */
#include "battle/bullets/SetoffCollider.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "core/MathUtil.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"

using engine::CapsuleCollider;
using engine::Transform;

COMPONENT(SetoffCollider)

void SetoffCollider::fields(engine::Fields& f) {
    f("capsule_", capsule_);
    f("body_", body_);
    f("collisionAttribute_", collisionAttribute_);
    f("isParry_", isParry_);
    f("isIntercept_", isIntercept_);
}

// --- set up

void SetoffCollider::begin(AttachType type, CollisionAttributeType attribute, float time) {
    // Colliders are used again, so all ties of the last use are dropped first. This also resets
    // the delete type and the linked bullet: setDeleteType and setLinkBullet only last if they are
    // called after a setup.
    attachType_ = type;
    attachTrans_ = nullptr;
    attachBullet_ = nullptr;
    linkBullet_ = nullptr;
    deleteType_ = SetoffDeleteType::None;
    setAttribute(attribute);
    time_ = time;
    reset();
}

void SetoffCollider::setup(CollisionAttributeType attribute, Vector3 position, Quaternion rotation, Capsule capsule,
                           float time) {
    begin(AttachType::None, attribute, time);
    transform()->setPlace(position, rotation);
    setCapsule(capsule.radius, capsule.length);
}

void SetoffCollider::setup(Transform* attachTrans, CollisionAttributeType attribute, float radius, float length,
                           float time) {
    begin(AttachType::Trans, attribute, time);
    // With nothing to follow it goes back at once, within the setup. begin() has to come first, or
    // free() would still reach the bullets of the last use.
    if (!attachTrans) return free();
    attachTrans_ = attachTrans;
    transform()->setPlace(attachTrans->position(), attachTrans->rotation());
    setCapsule(radius, length);
}

void SetoffCollider::setup(BulletCollider* bulletCollider, CollisionAttributeType attribute) {
    constexpr float asLongAsThat = 999;
    begin(AttachType::Bullet, attribute, asLongAsThat);
    if (!bulletCollider) return free();
    attachBullet_ = bulletCollider;
    const Transform* other = bulletCollider->transform();
    followSweep(*bulletCollider->getCapsureCollider(), other->position(), other->rotation(), other->localScale());
}

void SetoffCollider::setLinkBullet(BulletBase* bullet) { linkBullet_ = bullet; }

void SetoffCollider::reset() {
    freeRequest_ = false;
    setoffCount_ = hitCount_ = 0;
}

void SetoffCollider::setAttribute(CollisionAttributeType attribute) {
    attribute_ = convertBulletAttribute(attribute);
    if (collisionAttribute_) collisionAttribute_->SetAttribute(attribute_);
    // The layer is set even where there is no attribute component.
    object()->setLayer(CollisionAttribute::convertLayerId(attribute_));
}

// A bullet's side becomes that of its shooter, so EnemyBullet gives Enemy. Whatever belongs to
// neither side counts as CommonGimmick.
CollisionAttributeType SetoffCollider::convertBulletAttribute(CollisionAttributeType attribute) {
    using Attribute = CollisionAttributeType;
    switch (attribute) {
    case Attribute::Player:
    case Attribute::PlayerBullet: return Attribute::Player;
    case Attribute::Enemy:
    case Attribute::EnemyBullet: return Attribute::Enemy;
    default: return Attribute::CommonGimmick;
    }
}

// --- its form

void SetoffCollider::setCapsule(float radius, float length) {
    setRadius(radius);
    setLength(length);
}
void SetoffCollider::setRadius(float radius) { capsule_->setRadius(radius); }
void SetoffCollider::setLength(float length) { capsule_->setHeight(length); }
void SetoffCollider::setEnable(bool enable) { capsule_->setEnabled(enable); }

void SetoffCollider::followSweep(const CapsuleCollider& capsule, Vector3 position, Quaternion rotation, Vector3 scale) {
    transform()->setLocal(position, rotation, scale);
    capsule_->setAxis(capsule.axis());
    capsule_->setHeight(capsule.height());
    capsule_->setCentre(capsule.centre());
    capsule_->setRadius(capsule.radius());
}

// --- every frame

void SetoffCollider::update() {
    // Checked before the time is taken off, so the end comes one update after the time has run
    // out: 0.1 with frames of 0.06 goes to 0.04, then to -0.02, and the third update frees it.
    if (freeRequest_ || time_ <= 0) return free();
    time_ -= Common::AppTime::DeltaTime();
    // If the transform is gone, the collider stays at its last place for the rest of its time.
    if (attachType_ == AttachType::Trans && attachTrans_)
        transform()->setPlace(attachTrans_->position(), attachTrans_->rotation());
}

void SetoffCollider::free() {
    // The bullets let go first, so that none still points here once the collider is handed back.
    forget();
    if (BulletManager::Instance()) BulletManager::Instance()->freeSetoffCollider(this);
}

// --- hit

// Bullets with a collider of their own come this way, all others through the resolution of hits.
void SetoffCollider::triggerBegins(engine::Collider& other) {
    auto* bullet = other.get<BulletBase>();
    if (!bullet) return;
    // The point on the bullet's bounds nearest to this centre is where the cancel effect will
    // show.
    AdditionalInfo info(this, other.nearestOnBounds(transform()->position()));
    hit(bullet, info);
}

bool SetoffCollider::hit(BulletBase* bullet, AdditionalInfo& info) {
    // Counts every bullet, even one that passes unharmed. The result is false on all paths, so
    // what happened shows only in the bullet and in the counters.
    hitCount_++;
    const bool isBeam = bullet->getTrajectType() == BulletType::Fixed;
    // A bullet that ends with a hit is cancelled whatever the flags say. Of the rest, a parry
    // turns all but beams to a random direction, and leaves beams alone even if isIntercept_ is
    // set. Without a parry, just a beam that has a capsule is stopped, and only by an interceptor.
    if (bullet->isHitDelete()) {
        setoffCount_++;
        if (deleteType_ == SetoffDeleteType::Self) deleteTypeSelf();
        if (deleteType_ == SetoffDeleteType::Bullet) deleteTypeBullet();
    } else if (isParry_) {
        if (isBeam) return false;
        bullet->setDirection(MathUtil::RandomVector());
    } else if (!isBeam || !isIntercept_ || !bullet->get<CapsuleCollider>()) {
        return false;
    }
    // Reached by those that were cancelled, turned or cut off; from here on they do no damage.
    bullet->setDamageRatio(0);
    playCancelEffect(info.hitPosition);
    return false;
}

void SetoffCollider::deleteTypeSelf() {
    // The collider itself goes back with its next update, but its bullets let go of it right now.
    freeRequest();
    forget();
}

// By then they may have another one.
void SetoffCollider::forget() {
    if (attachBullet_) attachBullet_->removeSetoffCollider(this);
    if (linkBullet_) linkBullet_->removeSetoffCollider(this);
}

void SetoffCollider::deleteTypeBullet() {
    // Unlike deleteTypeSelf, this keeps the ties until the next update and asks the linked bullet
    // to finish as well.
    freeRequest();
    if (linkBullet_) linkBullet_->requestToFinish();
}

void SetoffCollider::playCancelEffect(Vector3 position) {
    // The clock begins anew in each area.
    const float now = Common::AppTime::Instance()->AreaPlayTime(), since = now - prevPlayEffectHitTime_;
    // At most one effect in 0.2 seconds: after one at 10.0, a hit at 10.1 shows none and one at
    // 10.3 does. Skipped hits don't move the stored time on. A negative difference means that the
    // clock has restarted, and the effect plays.
    if (since >= 0 && since <= 0.2f) return;
    prevPlayEffectHitTime_ = now;
    if (auto* effects = EffectManager::Instance())
        effects->playOneShot("eff1_1022_01", nullptr, position, {}, Vector3::one());
}
