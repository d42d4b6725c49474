// A character is hit, falls, and comes back.
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletParams.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/party/UIHPBar.h"
#include "battle/hud/targets/Resist.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/BulletAttackParams.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Routine.h"
#include "engine/Transform.h"
#include <cmath>

using BattleUI::BattleUICtrl;
using BattleUI::Fx::BattleFxCtrl;
using Common::AppTime;
using engine::Vector3;

// --- she hits somebody

void UnitMainCtrl::onAddDamage(BulletBase* bullet, UnitBase* target, float damage, Vector3) {
    UnitBase& unit = *parentUnit_;
    // Skill points are counted for all bullets, before the part that is reserved for contact
    // attacks.
    addSkillPoint(bullet, target);
    if (bullet->isContactAttack()) {
        const std::vector<float>& stop = bullet->getHitStop();
        // Both values are needed, hence the size test before they are read; a first value of 0
        // means no hit stop.
        if (unit.AvatarCtrl() && stop.size() > 1 && stop[0] > 0 && !unit.isActionRestrict())
            unit.AvatarCtrl()->requestHitStop(stop[0], stop[1]);
        const bool isSpecial = unit.SkillCtrl() && unit.SkillCtrl()->IsExecSpSkill();
        // A special skill keeps the attack camera from being activated.
        if (unit.ActionCtrl() && !isSpecial && BattleCameraCtrl::Instance())
            BattleCameraCtrl::Instance()->activateAttackCamera(&unit, target);
    }
    // Her own absorb effect and the bullet's buff are independent and may both heal from one hit:
    // 100 damage with ratios 0.1 and 0.05 gives 10 and then 5, each rounded by itself.
    if (isAddDamageAbsorb()) absorb(bullet, damage * addDamageAbsorbRatio_);
    const auto* buffs = bullet->BuffBulletParams();
    if (buffs && buffs->absorbGivenDamagePct != 0) absorb(bullet, damage * buffs->absorbGivenDamagePct);
}

// Halves go to the even neighbour.
void UnitMainCtrl::absorb(BulletBase* bullet, float value) {
    // In the default rounding mode 2.5 becomes 2 and 3.5 becomes 4. The rounded number is both
    // healed and shown, so the display agrees with the amount passed on.
    const int healed = int(std::nearbyint(value));
    parentUnit_->recoverHitPoint(healed);
    parentUnit_->showRecoveryValue(float(healed), FunnelCtrl::getFunnelOwner(bullet, bullet->getOwnerUnit()));
    parentUnit_->refreshHitPointBar();
}

void UnitMainCtrl::addSkillPoint(BulletBase* bullet, UnitBase* target) {
    UnitSkillCtrl* skill = parentUnit_->SkillCtrl();
    if (!skill) return;
    const UnitBattleParam* params = parentUnit_->getBattleParam();
    // A missing target, or one that is no enemy or has no parameters, counts with a ratio of 1;
    // missing battle parameters count as a bonus of 0.
    const EnemyBase* enemy = target ? target->EnemyBase() : nullptr;
    skill->onDamageAddSkillPoint(bullet->getBulletAttackParams().skillPoint, bullet->getSkillPointRatio(target),
                                 enemy && enemy->enemyParams() ? enemy->enemyParams()->skillPointRatio : 1,
                                 params ? params->buffParams->skillPointPct : 0, true);
}

void UnitMainCtrl::setAddDamageAbsorb(float time, float ratio) {
    // Overwrites a running effect, unlike setDisableBodyCollider, which keeps the longer time.
    addDamageAbsorbTime_ = time;
    addDamageAbsorbRatio_ = ratio;
}
void UnitMainCtrl::updateAddDamageAbsorb() {
    if (addDamageAbsorbTime_ > 0) addDamageAbsorbTime_ -= AppTime::DeltaTime();
}

// --- she is hit

float UnitMainCtrl::calcDamage(BulletBase* bullet, const AdditionalInfo& info) const {
    const UnitBattleParam* params = parentUnit_ ? parentUnit_->getBattleParam() : nullptr;
    // Without parameters or a bullet the hit is worth 0, and for 0 onDamage skips nearly all of
    // its reactions.
    if (!params || !bullet) return 0;
    const float damage =
        params->calcDamage(bullet->getBulletAttackParams(), bullet->calcDecayBulletDamageRatio(), info);
    // Her buffs come last and work on damage in which the bullet's decay is already counted.
    return params->buffParams->damageOnDamage(damage, parentUnit_);
}

UnitBase::Availability UnitMainCtrl::calcAvailability(BulletBase* bullet) const {
    const UnitBattleParam* params = parentUnit_ ? parentUnit_->getBattleParam() : nullptr;
    // The empty answer carries attribute 255 and ratio 0.
    if (!bullet || !params) return {{}, 255, 0};
    const float ratio = UnitBattleParam::calcAttackAvailability(
        &bullet->getBulletAttackParams(), &params->attrResistList, params->ShortWepResist, params->LongWepResist);
    return {BattleUI::Resist::getType(ratio), uint8_t(bullet->Attribute2nd()), ratio};
}

void UnitMainCtrl::onDamage(BulletBase* bullet, const AdditionalInfo* info, Vector3 hitPosition, float damage) {
    UnitBase& unit = *parentUnit_;
    // The action controller hears of each hit, even one that did no damage; all that follows needs
    // damage above 0.
    if (unit.ActionCtrl()) unit.ActionCtrl()->onDamage(bullet);
    if (damage <= 0) return;
    // Skipped once she is no longer alive. info is dereferenced here, so it is tested along with
    // the bullet.
    if (unit.isAlive && unit.BadStatusCtrl() && bullet && info) unit.BadStatusCtrl()->onDamage(bullet, *info);
    onBarrier(unit.getHitPointRatio(), hitPosition);
    if (auto* voices = UnitVoiceManager::Instance()) voices->receiveDamage(damage, &unit);
    if (auto* score = BattleScore::Instance()) score->onReceiveDamage(&unit);
    // Bullets are remembered only for a character that has a logic controller.
    if (logicCtrl_ && bullet) unit.addHitBullet(bullet);
}

// --- she falls

// Of another player's character her own device tells.
void UnitMainCtrl::onDead() {
    UnitBase& unit = *parentUnit_;
    // Three cases: the current player's unit is flagged, scored and logged; an escort client is
    // only flagged; for anyone else nothing happens here.
    if (unit.isCurrentPlayer()) {
        OnDeadTrigger = true;
        if (auto* score = BattleScore::Instance()) score->onDeadPlayerUnit(&unit);
        BattleLogManager* logs = Battle::Instance() ? Battle::Instance()->LogMan() : nullptr;
        if (logs) logs->PlayerLog().addDeathCount(unit.objId.PlayerSlot(), Supporter);
    } else if (EscortClient) {
        OnDeadTrigger = true;
    }
}

// She has leapt away. Whoever is followed by another one is hidden then; the last one would hang in the sky.
static engine::Routine hideOnceGone(engine::Ref<UnitBase> unit) {
    const auto isGone = [&] { return unit->AvatarCtrl()->isAnimEnd(std::string(UnitAnimId::CHANGE_BACK_ID), 1); };
    // The wait ends when the unit is gone, alive again, without an avatar, or done with the
    // motion. isGone stands last because it uses the unit and the avatar without testing them.
    co_await engine::until([&] { return !unit || unit->isAlive || !unit->AvatarCtrl() || isGone(); });
    const bool isLast = UnitManager::Instance() && UnitManager::Instance()->isAllDeadPlayerUnit();
    // Everything is tested again, as the wait may have ended for one of the other reasons, such as
    // her return.
    if (unit && !unit->isAlive && unit->AvatarCtrl() && isLast) unit->AvatarCtrl()->setActiveAvatarObj(false);
}

void UnitMainCtrl::executeDead() {
    UnitBase& unit = *parentUnit_;
    // Input stays off until waitResurrectAnim gives it back.
    isInput = false;
    unit.playSE("se_ply_die_01", true);
    if (unit.LockCtrl()) {
        unit.LockCtrl()->reset();
        // Undone on her return, by executeResurrect or, for the current player's unit, at the end
        // of waitResurrectAnim.
        unit.LockCtrl()->EnableLock(false);
    }
    if (unit.SkillCtrl()) unit.SkillCtrl()->onDeadPlayer();
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->reset();
    if (unit.ActionCtrl()) unit.ActionCtrl()->reset(false);
    if (unit.MoveCtrl()) {
        unit.MoveCtrl()->finishMove();
        unit.MoveCtrl()->resetEventMove();
    }
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->requestChargeReset();
    // Only the player whose own unit fell online sees the failure effect and loses the skill
    // buttons; waitResurrectAnim takes both back. The revival timer starts from 0 here.
    if (Battle::isOnline() && unit.isCurrentPlayer()) {
        if (auto* fx = BattleFxCtrl::Instance()) {
            fx->InActiveAllFx();
            fx->startFx(BattleFxCtrl::FxType::Failed);
        }
        if (auto* ui = BattleUICtrl::Instance()) ui->disableSkillButtons();
        resurrectTimer_ = 0;
    }
    if (UnitAvatarCtrl* avatar = unit.AvatarCtrl()) {
        // Online she stays on the field and revives there, so she staggers, as a supporter does
        // offline. Any other character offline plays the leaving motion, and only then is
        // hideOnceGone needed.
        const bool isStaggering = Battle::isOnline() || Supporter; // else she leaves
        UnitAvatarCtrl::AnimRequest fall{
            std::string(isStaggering ? UnitAnimId::BAD_STAGGER_ID : UnitAnimId::CHANGE_BACK_ID), true};
        Battle::isOnline() ? avatar->requestAnimDirect(std::move(fall)) : avatar->requestAnim(std::move(fall));
        if (!isStaggering) start(hideOnceGone(&unit));
    }
    resetAddDamageAbsorb();
    // The protection counters are left alone here; only the glows that are playing are stopped.
    shiningStop_->Dispose();
    spComboStop_->Dispose();
    onBarrier(0);
    // The count is raised after it is read, so the first fall costs no penalty: 15, then 15 + 8 =
    // 23, then 31 seconds.
    resurrectTimeMax_ = resurrectTimeDefault_ + resurrectPenalty_ * float(deadCount_++);
    OnDeadTrigger = false;
}

// She looks round while she waits.
void UnitMainCtrl::updateMultiDeadCamera() {
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    UnitLockCtrl* lock = parentUnit_->LockCtrl();
    // Acts only while a swipe is being held; she needs both a touch controller and a lock
    // controller.
    if (!touch || !lock || touch->Swipe() != MouseState::Keep) return;
    const engine::Transform* place = transform();
    // Turns the last target's place about her own up axis, so its distance from her stays the
    // same. A sideways swipe of 0.5 times 16 gives an angle of 8.
    const auto turn = engine::Quaternion::about(place->up(), touch->getSwipeVectorNonScale().x * deadCameraAngleRatio_);
    const Vector3 way = lock->getLastTargetPosition() - place->position();
    lock->setLastTarget(place->position() + turn * way, lock->getLastTargetRadius());
}

// --- she comes back

void UnitMainCtrl::resetResurrectParams() {
    // Forgets earlier falls, so the next one costs the default wait again.
    resurrectTimer_ = 0;
    resurrectTimeMax_ = resurrectTimeDefault_;
    deadCount_ = 0;
}

void UnitMainCtrl::updateResurrection() {
    UnitBase& unit = *parentUnit_;
    // Revival by time exists only online, during the fight, and for characters not driven by
    // another player.
    if (!Battle::isOnline() || !Battle::isFighting() || unit.isAlive || Receiver) return;
    resurrectTimer_ += AppTime::DeltaTime();
    // The bar doubles as a progress display: 3.75 of 15 seconds fill a quarter. A maximum of 0 or
    // less gives 1 at once and avoids the division.
    unit.resetHitPoint(engine::clamp01(resurrectTimeMax_ > 0 ? resurrectTimer_ / resurrectTimeMax_ : 1));
    unit.refreshHitPointBar();
    // The full bar is what brings her back, so the timer needs no second test.
    if (unit.getHitPointRatio() >= 1) unit.resurrection();
}

void UnitMainCtrl::onResurrect() {
    if (parentUnit_->isCurrentPlayer()) OnResurrectTrigger = true;
}

void UnitMainCtrl::executeResurrect() {
    // The current player's unit goes through the whole return; another one merely gets her target
    // lock back.
    if (parentUnit_->isCurrentPlayer())
        executeResurrectOwner();
    else if (parentUnit_->LockCtrl())
        parentUnit_->LockCtrl()->EnableLock(true);
    OnResurrectTrigger = false;
}

void UnitMainCtrl::executeResurrectOwner() {
    if (auto* voices = UnitVoiceManager::Instance()) voices->gameContinue();
    if (UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl()) {
        // She may have been hidden by hideOnceGone, so she is shown before any motion is
        // requested.
        avatar->setActiveAvatarObj(true);
        // Answers the leaving motion of executeDead and is therefore requested under the same
        // conditions, offline and for no supporter.
        if (!Battle::isOnline() && !Supporter) avatar->requestAnim({std::string(UnitAnimId::CHANGE_FOR_ID), true});
        // Stays off until waitResurrectAnim sees the motion finished.
        avatar->EnableUpdate = false;
    }
    // Outside the fight she gets no protected time.
    if (Battle::isFighting()) setDisableBodyCollider(resurrectInvTime_);
    start(waitResurrectAnim());
}

engine::Routine UnitMainCtrl::waitResurrectAnim() {
    IsExecResurrect = true;
    // Leaves one frame for the requested motion to begin before its end is asked for.
    co_await engine::nextFrame();
    if (parentUnit_->AvatarCtrl()) {
        co_await engine::until([this] {
            const UnitAvatarCtrl& avatar = *parentUnit_->AvatarCtrl();
            return avatar.isAnimEnd() || (Battle::isOnline() && avatar.isLooping()); // no motion was begun there
        });
        parentUnit_->AvatarCtrl()->EnableUpdate = true;
    }
    // A character driven by another player stays without local input even after her return.
    isInput = !Receiver;
    if (parentUnit_->LockCtrl()) parentUnit_->LockCtrl()->EnableLock(true);
    // If the player is leaving or has asked to leave, effects and skill buttons stay as they are.
    if (Battle::isOnline() && !Battle::Instance()->IsExitOrRequest()) {
        if (auto* fx = BattleFxCtrl::Instance()) fx->InActiveAllFx();
        if (auto* ui = BattleUICtrl::Instance()) ui->enableSkillButtons();
    }
    IsExecResurrect = false;
}
