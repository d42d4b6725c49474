// What protects a character for a while, and how that shows.
#include "battle/Battle.h"
#include "battle/BattleUtil.h"
#include "battle/cameras/TransAmCloneDischarger.h"
#include "battle/control/BarrierEffectCtrl.h"
#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

using engine::Colour;
using Nothing = engine::Unit;
using Pallet = BattleUtil::ColorPallet;

// A unit without a skill controller counts as not executing a special skill.
static bool isExecSpSkill(const UnitBase& unit) { return unit.SkillCtrl() && unit.SkillCtrl()->IsExecSpSkill(); }

// The first match wins: an active special combo, then an active special alternative shot, then the
// colour passed in. Without a unit or an avatar the passed colour comes back unchanged.
Colour UnitMainCtrl::glowOr(Colour colour) const {
    const UnitAvatarCtrl* avatar = parentUnit_ ? parentUnit_->AvatarCtrl() : nullptr;
    if (avatar && avatar->IsActiveSpCombo) return spComboColor_;
    return avatar && avatar->IsActiveSpAltShot ? spShineColor_ : colour;
}
Colour UnitMainCtrl::SuperArmorColor() const { return glowOr(Pallet::superArmorColor_g); }
Colour UnitMainCtrl::InvincibleColor() const { return glowOr(Pallet::invincibleColor_g); }

// --- super armour

void UnitMainCtrl::enableSuperArmor(bool enable) {
    // The floor at 0 absorbs a disable that had no enable. Without it the count would go to -1 and
    // the next enable would only bring it back to 0, leaving her without armour.
    superArmorCount_ = std::max(0, superArmorCount_ + (enable ? 1 : -1));
    isSuperArmorEffect_ = isSuperArmor();
}

void UnitMainCtrl::updateSuperArmor() {
    UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    if (!move) return;
    // During a special skill the trail is stopped on every pass, while the armour count and the
    // reactive value stay as they are.
    if (isExecSpSkill(*parentUnit_)) return move->stopWindTrail();
    isSuperArmorEffect_ = isSuperArmor();
    // Going on from here means that the armour holds but the trail is not running, for instance
    // after the special skill above stopped it. The value is already true then, so writing true
    // once more would change nothing.
    if (!isSuperArmor() || move->IsDashWindTrailActive()) return;
    isSuperArmorEffect_ = false; // there and back begins the trail anew
    isSuperArmorEffect_ = true;
}

void UnitMainCtrl::setSuperArmorEffect(bool on) {
    if (!parentUnit_ || !parentUnit_->AvatarCtrl()) return;
    // Passing false keeps the invincible glow and its remembered state out of this; the armour
    // glow is renewed only if she is not invincible.
    refreshAvatarShining(false);
    if (UnitMoveCtrl* move = parentUnit_->MoveCtrl())
        on ? move->playWindTrail(SuperArmorColor(), 30) : move->stopWindTrail();
}

// --- nothing can hit her

void UnitMainCtrl::setEnableInvincibleCount(bool isEnable, bool shining) {
    invincibleCount_ = std::max(0, invincibleCount_ + (isEnable ? 1 : -1));
    refreshBodyCollider(shining);
}
void UnitMainCtrl::setDisableBodyCollider(float time) {
    // A shorter request cannot cut a longer one: with 2 seconds left, asking for 0.5 leaves 2.
    disableBodyColliderTime_ = std::max(disableBodyColliderTime_, time);
    refreshBodyCollider(true);
}
void UnitMainCtrl::resetTimerBodyCollider() {
    // Ends the timed protection only. If invincibleCount_ is above 0, the refresh below still
    // leaves the collider off.
    disableBodyColliderTime_ = 0;
    refreshBodyCollider(true);
}
void UnitMainCtrl::updateBodyCollider() {
    // The countdown stands still during a special skill, so the time left is not used up by it.
    if (isExecSpSkill(*parentUnit_) || !parentUnit_->BodyCollider() || disableBodyColliderTime_ <= 0) return;
    disableBodyColliderTime_ -= Common::AppTime::DeltaTime();
    // The last step usually overshoots, say from 0.01 to -0.006; the reset brings it to exactly 0
    // and lets the collider and the glow follow.
    if (disableBodyColliderTime_ <= 0) resetTimerBodyCollider();
}
void UnitMainCtrl::refreshBodyCollider(bool shining) {
    parentUnit_->setEnableBodyCollider(!isDisableBodyCollider());
    // Without shining the collider changes but the remembered glow state does not, so a later
    // refresh with true still notices the difference.
    if (shining) refreshAvatarShining(true);
}

// --- she glows

void UnitMainCtrl::refreshAvatarShining(bool callBodyCollider) {
    const bool isInvincible = isDisableBodyCollider();
    // exchange stores the new state and returns the old one, so the glow is switched only on a
    // change. With callBodyCollider false the exchange is not reached and the stored state stays
    // as it was.
    if (callBodyCollider && std::exchange(isInvincibleShining_, isInvincible) != isInvincible)
        setEnableAvatarShining(isInvincible, InvincibleColor());
    // Invincibility hides the armour glow. When it ends while armour still holds, the call above
    // puts the glow out and this one lights it again in the armour colour.
    if (!isInvincible) setEnableAvatarShining(isSuperArmor(), SuperArmorColor());
}

void UnitMainCtrl::setEnableAvatarShining(bool on, Colour colour) {
    // The old glow is stopped before anything else, also when a new one follows. A disposed handle
    // is not used again, so the new glow gets its own.
    shiningStop_->Dispose();
    if (!on || !parentUnit_->AvatarCtrl()) return;
    shiningStop_ = std::make_shared<StopDisposable>();
    shining_.set(parentUnit_->AvatarCtrl()->playShining(colour, shiningStop_).bindTo(*this).subscribe([](Nothing) {}));
}

void UnitMainCtrl::setEnableAvatarSpComboEffect(bool on) { playSpecialGlow(on, spComboColor_, TransAmEffectType::Add); }
void UnitMainCtrl::setEnableAvatarSpShineEffect(bool on) {
    playSpecialGlow(on, spShineColor_, TransAmEffectType::Noize);
}

void UnitMainCtrl::playSpecialGlow(bool on, Colour colour, TransAmEffectType type) {
    // This has to come first: it disposes the old spComboStop_ and makes the new one that
    // playShiningSpCombo takes below. The other way round, the fresh shine would be stopped at
    // once.
    setEnableAvatarSpTransAmEffect(on, colour, type);
    if (on && parentUnit_->AvatarCtrl())
        spComboShining_.set(
            parentUnit_->AvatarCtrl()->playShiningSpCombo(colour, spComboStop_).bindTo(*this).subscribe([](Nothing) {
            }));
}

void UnitMainCtrl::setEnableAvatarSpTransAmEffect(bool on, Colour colour, TransAmEffectType type) {
    spComboStop_->Dispose();
    spComboShining_.set({});
    if (on) {
        spComboStop_ = std::make_shared<StopDisposable>();
        transAm_.set(playSpComboEffectTransAmClone(type, colour).bindTo(*this).subscribe([](Nothing) {}));
    }
    // Only now, because the call above has read both values. They are reset on switching off too,
    // so a custom interval does not outlive this call.
    transAmInterval_ = TransAmIntervalDefault;
    transAmKeep_ = TransAmKeepDefault;
}

engine::Stream<Nothing> UnitMainCtrl::playSpComboEffectTransAmClone(TransAmEffectType type, Colour colour) {
    const Battle* battle = Battle::Instance();
    // Clones are made only in the high effect mode; otherwise the pointer stays null and the next
    // test ends the matter.
    TransAmCloneDischarger* clones = battle && battle->IsHiEffectMode() ? battle->TransAmCloneDischarger() : nullptr;
    auto* provider = parentUnit_->AvatarCtrl() ? parentUnit_->AvatarCtrl()->getProvider() : nullptr;
    // The caller gets a stream it can subscribe to in either case and needs no test of its own.
    if (!clones || !provider) return engine::Stream<Nothing>::value({});
    return clones->play(provider, type, colour, {transAmInterval_, transAmKeep_}, spComboStop_);
}

// --- where she was hit

void UnitMainCtrl::onBarrier(float scaleRatio, std::optional<engine::Vector3> hitPosition) {
    if (CircleEff) CircleEff->playEffect(hitPosition);
    if (Barrier) Barrier->onBarrier(scaleRatio);
}
void UnitMainCtrl::updateBarrier() {
    if (CircleEff) CircleEff->update();
    if (Barrier) Barrier->update();
}
