// Funnels that the other side can aim at and hit. Of those that all players share, the host decides the way.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "engine/physics/SphereCollider.h"

using engine::Vector3;

// Also called from within setupDecoy, for a funnel that is no decoy or that the unit manager has
// refused, so it has to undo what was set up there. The three callbacks are taken off because they
// hold this funnel. The unit is used without a test and must be there.
void FunnelCtrl::clearDecoy() {
    decoyType_ = DecoyType::None;
    if (collider_) collider_->setEnabled(false);
    parentUnit_->calcDamage = nullptr;
    parentUnit_->onDamageCallback = nullptr;
    parentUnit_->onDeadCallback = nullptr;
}

void FunnelCtrl::setupDecoy() {
    const FunnelParams& params = getParams();
    decoyType_ = DecoyType(params.decoyType);
    // Clears instead of just returning, since a funnel out of the pool may have been a decoy on
    // its last launch.
    if (decoyType_ == DecoyType::None) return clearDecoy();
    if (targetBase_) targetBase_->set(parentUnit_, transform(), 0);
    if (collider_) {
        collider_->setEnabled(true);
        collider_->setRadius(radius_);
    }
    parentUnit_->EnableDead(false);
    parentUnit_->EnableBulletDamage(decoyType_ != DecoyType::Self || !isGuest()); // of shared ones, the host decides
    parentUnit_->calcDamage = [this](BulletBase* bullet, const AdditionalInfo& info) {
        return calcDamage(bullet, info);
    };
    parentUnit_->onDamageCallback = [this](BulletBase*, const AdditionalInfo*, Vector3, float) {
        if (parentUnit_->getHitPoint() <= 1) exit();
    };
    parentUnit_->onDeadCallback = [this](BulletBase*, Vector3) { exit(); };
    switch (DecoyHpType(params.decoyHpType)) {
    case DecoyHpType::OwnerHp:
        // Without an owner, decoyValue stands in for the owner's maximum.
        parentUnit_->setHitPoint(OwnerUnit() ? OwnerUnit()->getMaxHitPoint() : params.decoyValue);
        break;
    // The extra point fits the limit of 1 in onDamageCallback. With a decoyValue of 3 it starts at
    // 4, each hit takes 1, and the third leaves 1, so it exits after three hits.
    case DecoyHpType::Count: parentUnit_->setHitPoint(params.decoyValue + 1); break;
    default: parentUnit_->setHitPoint(params.decoyValue);
    }
    if (decoyType_ != DecoyType::Self) return;
    UnitManager* units = UnitManager::Instance();
    decoyId_ = units && targetBase_ ? units->addDecoy(OwnerUnit(), targetBase_) : 0;
    // Zero also comes from a missing manager or target. The funnel then goes on as a plain one:
    // with the type back at None, removeDecoy and setSyncParams leave it alone.
    if (decoyId_ == 0) return clearDecoy(); // its owner has enough of them
    syncInterval_ = 0;
}

void FunnelCtrl::setupAttribute() {
    // Has to run after setupDecoy, which may still turn the type back to None. A player's funnel
    // that was refused as a decoy is then PlayerBullet, not PlayerGimmick. One without an owner
    // counts as an enemy's.
    if (!attribute_) return;
    using Attribute = CollisionAttributeType;
    const bool isOurs = OwnerUnit() && OwnerUnit()->isPlayerActress(), isDecoy = decoyType_ != DecoyType::None;
    const Attribute attribute = isOurs ? (isDecoy ? Attribute::PlayerGimmick : Attribute::PlayerBullet)
                                       : (isDecoy ? Attribute::EnemyGimmick : Attribute::EnemyBullet);
    attribute_->SetAttribute(attribute);
    object()->setLayer(CollisionAttribute::convertLayerId(attribute));
}

void FunnelCtrl::removeDecoy() {
    // Needs the type, the id and the owner as they were at setup, so it must come before
    // clearDecoy.
    if (decoyType_ != DecoyType::Self || !UnitManager::Instance()) return;
    UnitManager::Instance()->removeDecoy(OwnerUnit(), decoyId_, targetBase_);
}

float FunnelCtrl::calcDamage(BulletBase* bullet, const AdditionalInfo& additionalInfo) const {
    // A hit counts as one, however strong the bullet is, to fit the points given in setupDecoy.
    if (DecoyHpType(getParams().decoyHpType) == DecoyHpType::Count) return 1;
    const UnitBattleParam* params = parentUnit_->getBattleParam();
    if (!params || !bullet) return 0;
    return params->calcDamage(bullet->getBulletAttackParams(), bullet->calcDecayBulletDamageRatio(), additionalInfo);
}

// --- from the host

Vector3 FunnelCtrl::getSyncVector() const {
    // While it chases, the goal is told and not the present place, so that the receiver's own
    // chase can fly there through setSyncParams.
    return state_ == State::Chase ? chase_.getDestPosition() : transform()->position();
}

void FunnelCtrl::setSyncParams(State state, Vector3 position) {
    if (decoyType_ == DecoyType::None || state_ == State::Exit) return; // it doesn't come back from there
    // The change of state comes first, so the phase has been entered by the time it gets its
    // position. In Open or Exit the position is not used.
    if (state != state_) transitState(state, true);
    if (state == State::Shoot) transform()->setPosition(position);
    if (state == State::Chase) chase_.setDestPosition(position);
    syncInterval_ = 0;
}

void FunnelCtrl::syncExit() {
    // At 0.6 seconds without word it leaves, at exactly 0.5 it still stays. One that is already
    // leaving isn't sent into Exit a second time.
    if (syncInterval_ > SyncTimeOutSec && state_ != State::Exit) transitState(State::Exit, true);
}
