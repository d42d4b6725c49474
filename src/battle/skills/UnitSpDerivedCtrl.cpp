/*
 * Picks the form that follows a running special attack. The rules are copied once by setup;
 * checkStart then opens a watch, during which the caller asks for a form by conditions or by tap
 * and lets checkTimeOut add up the time. Closing the watch with checkFinish also gives the hit
 * collider back. The test for a last shot stands apart: it needs no watch and only compares the
 * time it is given with the window.
 */
#include "battle/skills/UnitSpDerivedCtrl.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/skills/SpExtensionParams.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

void UnitSpDerivedCtrl::setup(UnitBase* unit, const SpExtensionParams& extension) {
    deriveType_ = DeriveType(extension.DeriveType);
    if (deriveType_ == DeriveType::None) return;
    start_ = extension.EnableFinishSpTiming;
    end_ = extension.DisableFinishSpTiming;
    // A last shot needs only the window; the rest is for conditions and taps.
    if (deriveType_ == DeriveType::Finish) return;

    isCheck_ = false;
    useCollider_ = extension.UseHitCheck != 0;
    hitCheckNode_ = extension.HitCheckNodeName;
    hitCheckRadius_ = extension.HitCheckRadius;
    // Registered now because checkStart fetches the node from the unit's cache.
    if (useCollider_ && unit) unit->registryNode(hitCheckNode_);
    deriveTimeOut_ = extension.DeriveTimeOut;
    defaultDeriveId_ = extension.DefaultDeriveId;
    // Without a list of forms a good tap leads to the same form as a bad one.
    succeedDeriveId_ = extension.DeriveIdx.empty() ? defaultDeriveId_ : extension.DeriveIdx.front();
    effectIds_ = extension.EffectIds;
    effectNodes_ = extension.EffectNodes;
    deriveSetList_.clear();
    for (size_t i = 0; i < extension.TriggerSetIds.size(); ++i) {
        const std::string& id = extension.TriggerSetIds[i];
        // Empty and repeated ids are left out, but the form is still taken by the place in the
        // full list. Ids A, empty, B with forms 1, 2, 3 give A form 1 and B form 3; an id beyond
        // the forms gets 0.
        if (id.empty() || std::ranges::find(deriveSetList_, id, &SpDeriveSet::triggerSetId) != deriveSetList_.end())
            continue;
        SpDeriveSet& set = deriveSetList_.emplace_back(SpDeriveSet{
            id, UnitCtrl::Skill::SkillTrigger(), i < extension.DeriveIdx.size() ? extension.DeriveIdx[i] : 0});
        for (base::Hash trigger : SpDeriveTriggerParams::loadDeriveTriggerParams(id).TriggerIds)
            set.trigger.addCondition(trigger, unit);
    }
}

void UnitSpDerivedCtrl::presetTriggers(UnitBase* unit) {
    for (SpDeriveSet& set : deriveSetList_) set.trigger.presetTriggers(unit);
}

void UnitSpDerivedCtrl::checkStart(UnitBase* unit) {
    // A second call during the watch must not set the time back or take another collider.
    if (isCheck_) return;
    isCheck_ = true;
    checkElapseTime_ = 0;
    niceShotEffectTrigger_ = onNiceShotTap_ = false;
    if (!useCollider_ || !unit->isPlayerActress() || !BulletManager::Instance()) return;
    hitCheck_ = BulletManager::Instance()->allocSetoffCollider();
    if (hitCheck_)
        hitCheck_->setup(unit->getCacheNode(hitCheckNode_), CollisionAttributeType::Player, hitCheckRadius_, 0, 999.9f);
}

// Does nothing when no watch is open, so both the abort and the change of form can call it.
void UnitSpDerivedCtrl::checkFinish() {
    if (!isCheck_) return;
    isCheck_ = false;
    if (hitCheck_) hitCheck_->free();
    hitCheck_ = nullptr;
}

int UnitSpDerivedCtrl::getCollisionHitCount() const { return hitCheck_ ? hitCheck_->getHitCount() : 0; }

int UnitSpDerivedCtrl::checkActivate(UnitBase* unit) {
    if (isCheck_)
        for (SpDeriveSet& set : deriveSetList_)
            if (set.trigger.check(unit)) return set.deriveId;
    return -1;
}

bool UnitSpDerivedCtrl::checkTimeOut() {
    if (!isCheck_) return false;
    // The clock runs only here, so it must be called once per frame; the window for the tap reads
    // the same time.
    checkElapseTime_ += Common::AppTime::DeltaTime();
    return checkElapseTime_ >= deriveTimeOut_;
}

// A tap outside of the window doesn't wait for it.
int UnitSpDerivedCtrl::checkNiceShot(UnitBase* unit) {
    if (!isCheck_) return -1;
    if (!niceShotEffectTrigger_ && checkElapseTime_ >= start_) {
        niceShotEffectTrigger_ = true;
        activeNiceShotTriggerEffect(unit);
    }
    if (!onNiceShotTap_) return -1;
    // With a window from 0.5 to 0.8 seconds, a tap at 0.6 gives the succeed form, one at 0.3 the
    // default form at once.
    return isInWindow() ? succeedDeriveId_ : defaultDeriveId_;
}

void UnitSpDerivedCtrl::activeNiceShotTriggerEffect(UnitBase* unit) const {
    if (effectIds_.empty() || !EffectManager::Instance()) return;
    EffectManager::Instance()->playOneShot(effectIds_.front(),
                                           unit->getCacheNode(effectNodes_.empty() ? "root" : effectNodes_.front()), {},
                                           {}, engine::Vector3::one());
}

bool UnitSpDerivedCtrl::checkFinishSp(float normalizeTime) const {
    // A start of 0 or less means no last shot at all, an end of 0 or less means no upper limit.
    // With 0.3 and 0.7, a time of 0.3 passes and 0.7 doesn't.
    return start_ > 0 && normalizeTime >= start_ && (end_ <= 0 || normalizeTime < end_);
}
