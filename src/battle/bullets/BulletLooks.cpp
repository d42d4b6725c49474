// A bullet's size, its meshes that fade, and beams that something cuts off.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillDetail.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/MathUtil.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/physics/CapsuleCollider.h"
#include "gfx/PropertyBlockBinder.h"

using Common::AppTime;
using engine::Vector3;
using UnitCtrl::Skill::SkillDetail;

// Scales first, so the trail is emptied with the bullet already at the size that fits its current
// processTime_.
void BulletBase::setupFinish() {
    updateScale();
    if (trail_) trail_->clear();
}

// --- its size

void BulletBase::updateScale() {
    // A finished bullet keeps the last size it had.
    if (isFinish_) return;
    // With a scaleEaseTime of 0 the scale stays as setScale last left it. Otherwise the elapsed
    // share is capped at 1, so the end value holds afterwards: with a time of 2, processTime_ 0.5
    // gives 0.25, and 3 gives 1.
    if (const float time = params_->scaleEaseTime; time > 0) {
        const float ratio = MathUtil::easeRatio(params_->scaleEaseType, std::min(processTime_ / time, 1.f));
        const Vector3 scale = engine::lerp(params_->scaleEaseStartValue, params_->scaleEaseEndValue, ratio);
        setScale(scale * effectScale_);
        if (bulletCollider_) {
            // The collider gets the eased scale without effectScale_, because applySkillBuff has
            // already worked the skills' size changes into colliderRadius2_.
            bulletCollider_->setRadius(colliderRadius2_);
            bulletCollider_->setScale(scale.y);
        }
        if (setoffCollider_) setoffCollider_->setRadius(scale.y * params_->setoffValues_.x);
    }
    // Comes after the easing, since setScale has just written the full length back and the cut has
    // to be made anew from it.
    if (flight_.typeId == Type::Fixed && collider_ && capsuleCollider_) updateScaleHitSetoffCollider();
}

// lastEffectScale_ remembers the uncut size. The code that shortens a beam writes to the transform
// directly and leaves this field alone, so the full length can be restored once nothing is in the
// way.
void BulletBase::setScale(Vector3 scale) {
    lastEffectScale_ = scale;
    transform()->setLocalScale(scale);
}

// A beam ends at the nearest of the other side's colliders that intercept.
void BulletBase::updateScaleHitSetoffCollider() {
    const float radius = capsuleCollider_->radius() * lastEffectScale_.y;
    // The radius grows with y and the length with z. A capsule of radius 0.5 and height 10 at
    // scale (1, 1, 2) has radius 0.5, length 20 and reach 20.5.
    const float length = capsuleCollider_->height() * lastEffectScale_.z, reach = radius + length;
    const bool isPlayers = getBulletCollisionAttribute() == CollisionAttributeType::PlayerBullet;
    const Vector3 from = getPosition(), forward = transform()->localRotation() * Vector3::forward();
    // A sweep looks at every collider there is, and each beam would want one in each frame.
    if (!SetoffCollider::canAnyIntercept()) return transform()->setLocalScale(lastEffectScale_);
    bool isFree = true;
    float nearest = reach;
    Vector3 end;
    for (const engine::RayHit& hit : engine::Contacts::sweep(from, radius, forward, length,
                                                             engine::Layers::mask({isPlayers ? "Enemy" : "Player"}))) {
        const auto* setoff = hit.collider->get<SetoffCollider>();
        // Colliders that do not intercept leave isFree true, so a beam touching only those gets
        // its full length back.
        if (!setoff || !setoff->IsIntercept()) continue;
        isFree = false;
        if (const float far = distance(from, hit.point); far < nearest) {
            nearest = far;
            end = hit.point;
        }
    }
    if (isFree) return transform()->setLocalScale(lastEffectScale_);
    if (nearest >= reach) return;
    Vector3 scale = transform()->localScale();
    // Measured from lastEffectScale_ and not from the current z, or the cuts of successive frames
    // would multiply. With a reach of 20.5, a full z of 2 and a hit at 10.25, z becomes 1.
    scale.z = nearest * lastEffectScale_.z / reach;
    transform()->setLocalScale(scale);

    // The clock begins anew in each area.
    const float now = AppTime::Instance()->AreaPlayTime(), since = now - setoffUpdatedTime_;
    // The beam is already cut here; only the effect is held back. A negative difference means that
    // the clock restarted: with a stamp of 90 and a clock at 2, the effect plays at once instead
    // of staying silent until the clock has passed 90 again.
    if (since >= 0 && since <= setoffUpdatedDelay_) return;
    setoffUpdatedTime_ = now;
    playCancelEffect(end);
}

// Does not look at setoffUpdatedDelay_, so each call on a bullet with isHitDelete() asks for the
// effect.
void BulletBase::hitSetoffCollider(Vector3 hitPosition) {
    if (isHitDelete()) playCancelEffect(hitPosition);
}

void BulletBase::playCancelEffect(Vector3 position) {
    if (auto* effects = EffectManager::Instance())
        effects->playOneShot("eff1_1022_01", nullptr, position, {}, Vector3::one() * 2);
}

// --- its meshes

void BulletBase::fadeMesh(float ratio) {
    if (meshes_.empty()) return;
    // The binder gets half the ratio, so a fade from 0 to 1 arrives as 0 to 0.5. The value must be
    // set before bind hands it to the meshes.
    cutOffBlockBinder_->Float(ratio * 0.5f);
    cutOffBlockBinder_->bind(meshes_);
}

// Sends 0 to the meshes at once, so they do not show their former value until updateMeshFade runs.
// fadeTime_ holds the time that is left and counts down.
void BulletBase::fadeInMesh() {
    fadeIn_ = true;
    fadeScale_ = 0;
    fadeTime_ = fadeInTime_;
    fadeMesh(0);
}

// Only sets the start of the fade; the first changed value reaches the meshes with the next
// updateMeshFade.
void BulletBase::fadeOutMesh() {
    fadeIn_ = false;
    fadeScale_ = 1;
    fadeTime_ = curFadeOutTime_;
}

void BulletBase::updateMeshFade(float dt) {
    if (isEffectAnimFade_ || meshes_.empty()) return;
    const float whole = fadeIn_ ? fadeInTime_ : curFadeOutTime_;
    // The last test belongs to fading out alone: without a fade-out time the meshes stay as they
    // are. Fading in without a time goes on, finds a rest of 0 and jumps straight to 1.
    if (fadeIn_ ? fadeScale_ >= 1 : fadeScale_ <= 0 || whole <= 0) return;
    fadeTime_ = std::max(fadeTime_ - dt, 0.f);
    // The share of time still left. Fading in over 0.4 with a dt of 0.1 leaves 0.3, a rest of 0.75
    // and thus a fadeScale_ of 0.25.
    const float rest = whole > 0 ? fadeTime_ / whole : 0;
    fadeScale_ = fadeIn_ ? 1 - rest : rest;
    fadeMesh(fadeScale_);
}

// --- what skills change

void BulletBase::setupSkillBuff(int commandId, bool isChild, const SkillBuffBulletParams* parentBuffs, bool isAltShot) {
    // An alternative shot takes no changes here, neither from its parent nor from its owner.
    if (isAltShot) return;
    const SkillBuffBulletParams* buffs = parentBuffs && parentBuffs->isApply ? parentBuffs : nullptr;
    // A child keeps to its parent's changes, and only if those are marked isApply. Any other
    // bullet ignores parentBuffs and asks its owner by command; without an owner or battle
    // parameters it stays unchanged.
    if (!isChild) {
        const UnitBattleParam* battle = ownerUnit_ ? ownerUnit_->getBattleParam() : nullptr;
        buffs = battle ? battle->buffParams->getShotBulletParams(commandId, false) : nullptr;
    }
    if (buffs) applySkillBuff(*buffs);
}

// Changes the current values in place, so a second call would build on the results of the first.
void BulletBase::applySkillBuff(const SkillBuffBulletParams& m) {
    const auto total = [](float& value, float pct, float add) {
        value = SkillDetail::calcTotalPercentAdding(value, pct, add);
    };
    const Type type = Type(m.getBallisticsTypeId(int(flight_.typeId)));
    // Has to compare before typeId is overwritten. A bullet that only now becomes homing needs
    // Ready, from which updateCorrect starts; one that was homing already keeps the state it is
    // in.
    if (type == Type::Homing && flight_.typeId != type) correctState_ = CorrectState::Ready;
    flight_.typeId = type;
    total(flight_.speed, m.speedPct, m.speedAdd);
    total(flight_.accel, m.accelPct, m.accelAdd);
    total(flight_.accelStart, m.accelStartPct, m.accelStartAdd);
    total(flight_.speedMax, m.speedMaxPct, m.speedMaxAdd);
    total(flight_.lifeTime, m.lifeTimePct, m.lifeTimeAdd);
    total(flight_.rangeMax, m.rangeMaxPct, m.rangeMaxAdd);
    total(flight_.decayStartRatio, m.decayStartRatioPct, m.decayStartRatioAdd);
    total(flight_.decayMaxRatio, m.decayMaxRatioPct, m.decayMaxRatioAdd);
    total(flight_.correctRatio, m.correctRatioPct, m.correctRatioAdd);
    total(flight_.correctAdd, m.correctAccelPct, m.correctAccelAdd);
    total(flight_.correctMax, m.correctMaxPct, m.correctMaxAdd);
    total(flight_.correctStart, m.correctStartPct, m.correctStartAdd);
    total(flight_.correctTime, m.correctTimePct, m.correctTimeAdd);
    total(flight_.correctEndRange, m.correctEndRangePct, m.correctEndRangeAdd);
    // Reductions can push these times and ranges below zero, so they stop at 0. Speed has no such
    // floor here, as updateStraight ends a bullet whose speed is 0 or less.
    for (float* value :
         {&flight_.accelStart, &flight_.lifeTime, &flight_.rangeMax, &flight_.correctStart, &flight_.correctTime})
        *value = std::max(*value, 0.f);
    flight_.decayStartRatio = engine::clamp01(flight_.decayStartRatio);

    // The old values are kept because the z term below and the fallback for a zero scale both need
    // them after effectScale_ has changed.
    const Vector3 effect = effectScale_, muzzle = muzzleEffectScale_;
    const bool isBomb = params_->groupId == BulletGroupType::Bomb;
    // A bomb takes just its group's percentage, while others take a percentage and a fixed amount:
    // a scale of 1 with 0.5 and 0.2 becomes 1.7.
    effectScale_ = isBomb ? effect + effect * m.bulletGroup1EffectScalePct
                          : effect + effect * m.effectScalePct + Vector3::one() * m.effectScaleAdd;
    effectScale_.z += SkillDetail::calcPercentAdding(effect.z, m.effectScaleZPct, m.effectScaleZAdd);
    muzzleEffectScale_ = muzzle + muzzle * m.muzzleEffectScalePct + Vector3::one() * m.muzzleEffectScaleAdd;
    // A scale that is zero on all axes would make the bullet vanish, so the former one returns.
    if (effectScale_ == Vector3()) effectScale_ = effect;
    if (muzzleEffectScale_ == Vector3()) muzzleEffectScale_ = muzzle;
    total(colliderRadius2_, m.effectScalePct, m.effectScaleAdd);
    total(damageRatio_, m.damageRatioPct, m.damageRatioAdd);
    damageRatio_ = std::max(damageRatio_, 0.f);
    setScale(effectScale_);
    if (bulletCollider_) bulletCollider_->setRadius(colliderRadius2_);

    // The bullet holds its own set, because the flags below are changed on it while m stays
    // untouched. With isApply set, the set passes the test that setupSkillBuff makes on a parent's
    // changes.
    if (buffBulletParams_)
        buffBulletParams_->copy(m);
    else
        buffBulletParams_ = SkillBuffBulletParams::clone(m);
    buffBulletParams_->isApply = true;
    buffBulletParams_->isAltShot = false;
}
