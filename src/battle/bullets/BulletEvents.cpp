// What a bullet releases: another bullet, a whole shot, skills for its owner, an effect.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/MathUtil.h"
#include "engine/Transform.h"
#include "sound/Player.h"

using engine::Quaternion;
using engine::Vector3;

// The three releases are independent: without an event bullet, the owner still gets the skills and
// the effect may still play. isHit_ and hitPosition_ must be settled by now, since the event type,
// the child's place and the effect depend on them.
void BulletBase::release() {
    if (checkEventBullet() && canEventBullet()) isEventShot(params_->eventType) ? execEventShot() : execEventBullet();
    if (params_->skillEventType != 0 && ownerUnit_ && ownerUnit_->SkillCtrl())
        for (base::Hash skill : params_->skillEventIds)
            ownerUnit_->SkillCtrl()->addBuff(skill, -1, false, SkillInfoTypes::None);
    playEndLifeTimeEffectIfNeeded();
}

bool BulletBase::checkEventBullet() const {
    if (params_->eventBulletId.empty()) return false;
    // Finish types go off either way, the others by whether something was hit. Any type not listed
    // releases nothing here; onHitCallbackFromCollisionManager() makes its own test for those that
    // don't end the bullet.
    switch (params_->eventType) {
    case EventType::Finish:
    case EventType::FinishShot: return true;
    case EventType::Hit:
    case EventType::HitShot: return isHit_;
    case EventType::NoHitFinish:
    case EventType::NoHitFinishShot: return !isHit_;
    default: return false;
    }
}

// Only an owner with isForceVanishBullet set holds the event back, and not even that one if the
// bullet is undeletable.
bool BulletBase::canEventBullet() const { return undeletable_ || !ownerUnit_ || !ownerUnit_->isForceVanishBullet; }

void BulletBase::execEventShot() {
    // A dead owner fires no more shots, and the controller may be gone before the bullet, hence
    // the lock.
    const auto shots = ownerUnit_ && ownerUnit_->isAlive ? shotCtrl_.lock() : nullptr;
    if (shots) shots->execEvShotEvent(ownerUnit_, params_->eventBulletId, this);
}

// --- another bullet

void BulletBase::execEventBullet() {
    auto* bullets = BulletManager::Instance();
    if (!bullets || !bullets->isExistBulletTemplate(params_->eventBulletId, shotCauseAttribute_)) return;
    engine::Object* object = bullets->allocBullet(params_->eventBulletId, shotCauseAttribute_, this);
    if (!object) return;
    BulletBase& child = *object->get<BulletBase>();
    child.play(false);
    child.setOwnerUnit(ownerUnit_);
    child.setOwnerLevel(ownerUnit_);
    child.setUndeletable(undeletable_);
    child.setTargetBase(targetBase_);
    child.skillPointRatio_ = skillPointRatio_;
    child.BadstatusWreakListAdd(&badstatusWreakListAdd_);
    child.BadstatusWreakListDamageRatioAdd(&badstatusWreakListDamageRatioAdd_);
    child.ShotCause(shotCause_);
    child.ShotCauseAttribute(shotCauseAttribute_);
    child.setupSkillBuff(0, true, buffBulletParams_.get(), false);
    child.setDirection(getEventDir(child));
    // A bullet that ends on its hit releases the child at the point of the hit; one that flies on,
    // or hit nothing, releases it where it is now.
    const Vector3 position = isHit_ && isHitDelete() ? hitPosition_ : getPosition();
    child.setPosition(position);
    child.setupChildAttackParams(bulletAttackParams, attribute2ndAttack_);
    // Without a target, the ghost gets a point straight ahead at the child's own range: from (0,
    // 0, 2), facing +z with range 10, that is (0, 0, 12).
    if (child.getTrajectType() == Type::GhostTarget)
        child.setupGhostTarget(targetBase_ ? targetBase_->transform()->position()
                                           : position + transform()->forward() * child.getRangeMax());
    // The child can outlive this bullet, so the callback captures nothing but the controller and
    // tests it again at each damage.
    if (UnitMainCtrl* main = ownerUnit_ ? ownerUnit_->MainCtrl() : nullptr)
        child.addDamageCallback = [main = engine::Ref<UnitMainCtrl>(main)](BulletBase* bullet, UnitBase* target,
                                                                           float damage, Vector3 hitPosition) {
            if (main) main->onAddDamage(bullet, target, damage, hitPosition);
        };
    child.setupFinish();
    if (params_->eventBulletSeId != base::Hash()) Sound::Player::playSE(params_->eventBulletSeId);
}

Vector3 BulletBase::getEventDir(const BulletBase& child) const {
    const Quaternion rotation = transform()->rotation();
    const Vector3 position = getPosition();
    if (params_->eventDirType == BulletEventDirType::Target90) {
        if (!targetBase_) return rotation * Vector3::one();
        return MathUtil::getSideForwardCornerXZ(position, rotation, targetBase_->transform()->position()) - position;
    }
    // The result isn't normalised: straight on it has length 1, towards a target it is the whole
    // way there, so a target at (3, 0, 4) from here gives length 5. A child of the BusterConverge
    // group goes straight even with a target.
    const bool isStraight = params_->eventDirType == BulletEventDirType::Extend || !targetBase_ ||
                            child.GroupId() == int(BulletGroupType::BusterConverge);
    return isStraight ? rotation * Vector3::forward() : targetBase_->transform()->position() - position;
}

// --- the end of its life

void BulletBase::playEndLifeTimeEffectIfNeeded() {
    auto* effects = EffectManager::Instance();
    if (isHit_ || params_->endLifeTimeEffectId.empty() || !effects) return;
    // On a node, the pose is given in the node's own frame: with an unturned node at (1, 0, 0) and
    // the bullet at (1, 0, 5), the effect sits at (0, 0, 5). Otherwise the default rotation and
    // origin leave the world pose as it is.
    const bool isOnNode = attachment_.endLifeTimeEffect && attachNode_;
    const Quaternion toNode = isOnNode ? attachNode_->rotation().inverse() : Quaternion();
    const Vector3 origin = isOnNode ? attachNode_->position() : Vector3();
    effects->playOneShot(params_->endLifeTimeEffectId, isOnNode ? attachNode_.get() : nullptr,
                         toNode * (getPosition() - origin), toNode * transform()->rotation(),
                         params_->endLifeTimeEffectScale);
}
