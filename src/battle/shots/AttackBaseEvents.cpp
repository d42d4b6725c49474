// What happens at the moments of a melee motion.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/StrId.h"
#include "sound/Player.h"

using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

// Fires the events that came due in this frame first, then deals with movement, so a Move event
// has filled the wrap-move fields before chase() runs. AttackSp and AttackStandard call this
// before they test for the end of the motion, so the events of the last frame still come out
// before the state turns to Finish.
void AttackBase::updateAttack() {
    // Only ever raised here, so it stays set when the force has dropped back to 0 by a later
    // frame.
    if (parentUnit_->getKnockBackForce() > 0) isKnockBack_ = true;
    execAttackEvent();
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->resetMove();
    chase();
    if (BattleCameraCtrl::Instance()) BattleCameraCtrl::Instance()->skipDelayTarget();
}

void AttackBase::execAttackEvent() {
    const ComboPattern* combo = getCurrentComboPattern();
    // A frame in which the motion time stood still or jumped back, as when a motion starts over,
    // fires nothing.
    if (!avatar() || !combo || currentCommandAnimTime_ <= prevAnimTime_) return;
    // The list holds pointers into attackEvents_, so nothing an event sets off may replace those
    // lists while the loop runs. The window includes its start but not its end: with frames from
    // 0.2 to 0.3 and from 0.3 to 0.4, an event at 0.3 fires once, in the second.
    for (const AttackEvent* event :
         attackEvents_.getEvents(combo->motionId, currentCommandAnimTime_, prevAnimTime_, combo->varId))
        if (event->justAttack == 0 || event->justAttack == (justAttack_ ? 1 : 2)) execAttackEvent(*event, *combo);
}

// The fields of an event change their meaning with its type, so each case reads them in its own
// way. A type with no case falls through the switch and does nothing.
void AttackBase::execAttackEvent(const AttackEvent& event, const ComboPattern& combo) {
    UnitSkillCtrl* skills = parentUnit_->SkillCtrl();
    switch (event.eventType) {
    case AttackEventType::Effect:
    case AttackEventType::Effect2: return execEffectEvent(event);
    case AttackEventType::MotionSpeed:
        return avatar()->requestAnimSpeed(getSkillBuffMotionSpeed(event.value, int(combo.commandType)));
    case AttackEventType::Move: return execMoveEvent(event);
    case AttackEventType::Break:
        if (auto* special = skills ? skills->getActiveSkill(BattleUI::SkillType::Special) : nullptr)
            special->breakEffect();
        return;
    case AttackEventType::KnockBack:
        // The offset gives a direction in the unit's own axes and its length is dropped; the force
        // comes from value alone.
        return parentUnit_->setKnockBackParams(event.value,
                                               parentUnit_->transform()->rotation() * event.offset.normalized(), false);
    case AttackEventType::DisableSpComboWeapon: return avatar()->setActiveSpComboAll(false);
    case AttackEventType::Skill:
        // For this type effectId holds the id of a skill, and an empty one adds no buff.
        if (skills && !event.effectId.empty())
            skills->addBuff(StrId::cnv(event.effectId), -1, false, SkillInfoTypes::None);
        return;
    case AttackEventType::Bullet:
    case AttackEventType::Bullet2:
    case AttackEventType::BulletShotGun:
        execBulletEvent(event);
        // Runs even if execBulletEvent() left early without a bullet. The callback gets the count
        // from before the increment, which is the number of bullet events already handled since
        // the count was last set.
        if (attackEventCallback_) attackEventCallback_(currentCommandId_, event.timing, execEventCount_);
        ++execEventCount_;
        return;
    case AttackEventType::None: return;
    }
}

// Only attacks of type Normal are sped up by buffs; the others keep the speed of the event. The
// Pct value is used as a fraction: a base of 1.5 with 0.2 gives 1.5 + 0.3 = 1.8.
float AttackBase::getSkillBuffMotionSpeed(float baseValue, int commandType) const {
    constexpr int motionSpeed = int(AttackEventType::MotionSpeed);
    const UnitBattleParam* params = parentUnit_->getBattleParam();
    if (attackType_ != AttackType::Normal || !params) return baseValue;
    return baseValue + baseValue * params->buffParams->getShortAttackMotionSpeedPct(commandType, motionSpeed);
}

// Only stores the move. A second Move event replaces one that is still under way and starts its
// time again from 0. The offset is normalized, so (0, 0, 2) and (0, 0, 1) ask for the same move;
// how far it goes has to come from the two numbers in rotation.
void AttackBase::execMoveEvent(const AttackEvent& event) {
    isWrapMove_ = true;
    wrapMoveVector_ = event.offset.normalized();
    wrapMoveTimeMax_ = event.rotation.x;
    wrapMoveForce_ = event.rotation.y;
    wrapMoveTime_ = 0;
}

// Callers get a reference and never test it, so a node that can't be found is replaced by the
// unit's own transform. The unit itself must have one.
Transform& AttackBase::nodeOf(const AttackEvent& event) {
    Transform* own = parentUnit_->transform();
    Transform* node = nodeCache_.getNode(parentUnit_, own, event.node, true);
    return node ? *node : *own; // it has gone with a part of her
}

void AttackBase::execEffectEvent(const AttackEvent& event) {
    if (EffectManager* effects = EffectManager::Instance()) {
        Transform& node = nodeOf(event);
        const Quaternion turn = Quaternion::euler(event.rotation);
        // Effect hangs on its node whatever attach says; Effect2 does so only with attach set.
        // Otherwise there is no parent, and place and rotation are worked out once from where the
        // node is now.
        if (event.eventType == AttackEventType::Effect || event.attach)
            effects->playOneShot(event.effectId, &node, event.offset, turn, event.scale);
        else
            effects->playOneShot(event.effectId, nullptr, node.position() + event.offset, node.rotation() * turn,
                                 event.scale);
    }
    // Outside the test for the manager, so the sounds play even when there is no EffectManager.
    for (const std::string& sound : event.seIds) Sound::Player::playSE(sound);
}

// --- blows

static ShotCauseType causeOf(AttackType type) {
    // Groups the types as getShortCommandIdAttribute() does, with Sp and SpCombo together, so that
    // the cause and the attribute put on a bullet belong to the same skill.
    switch (type) {
    case AttackType::Ex: return ShotCauseType::ActiveSkill;
    case AttackType::Sp:
    case AttackType::SpCombo: return ShotCauseType::SpecialSkill;
    default: return ShotCauseType::Normal;
    }
}

// Takes a bullet from the manager, gives it its owner, buffs and cause, then its place and
// direction, and last its target and damage. The attribute is part of the key for the template, so
// the same effectId can lead to different bullets.
void AttackBase::execBulletEvent(const AttackEvent& event) {
    UnitBase& unit = *parentUnit_;
    const int attribute = AttackDefine::getShortCommandIdAttribute(&unit, attackType_);
    BulletManager* bullets = BulletManager::Instance();
    // Leaving here, or below without a BulletBase, skips the sounds of the event as well.
    if (!bullets || !bullets->isExistBulletTemplate(event.effectId, attribute)) return;
    engine::Object* object = bullets->allocBullet(event.effectId, attribute);
    BulletBase* bullet = object ? object->get<BulletBase>() : nullptr;
    if (!bullet) return;
    ShotDefine::activateSkill(&unit);
    Transform& node = nodeOf(event);
    const bool isShotGun = event.eventType == AttackEventType::BulletShotGun;

    bullet->play(false);
    bullet->setOwnerUnit(&unit);
    bullet->setOwnerLevel(&unit);
    bullet->skillPointRatio(event.skillPointRatio);
    const auto* buffs = unit.getBattleParam() ? unit.getBattleParam()->buffParams.get() : nullptr;
    bullet->BadstatusWreakListAdd(buffs ? &buffs->badStatusWreakList : nullptr);
    bullet->BadstatusWreakListDamageRatioAdd(buffs ? &buffs->badStatusDamageRatioWreakList : nullptr);
    bullet->ShotCause(causeOf(attackType_));
    bullet->ShotCauseAttribute(attribute);
    bullet->transform()->setRotation(node.rotation());
    // For a shotgun, rotation holds the width of the scatter and not a turn, so it must not be
    // applied here; it is used further down on the direction.
    bullet->setFixedRotation(isShotGun ? Quaternion() : Quaternion::euler(event.rotation));
    // Hits come after this method has returned, so the callback keeps the controller in a Ref and
    // tests it each time.
    if (unit.MainCtrl())
        bullet->addDamageCallback = [main = engine::Ref<UnitMainCtrl>(unit.MainCtrl())](
                                        BulletBase* by, UnitBase* target, float damage, Vector3 position) {
            if (main) main->onAddDamage(by, target, damage, position);
        };
    // The offset is in the node's axes and turns with it.
    bullet->setPosition(node.position() + node.rotation() * event.offset);
    Vector3 direction = calcBulletDirection(event, node);
    // The scatter needs the generator of the AttackCtrl, which is reached through ActionCtrl; a
    // unit without one shoots straight along the direction found above. Other bullet types draw no
    // numbers.
    if (isShotGun && unit.ActionCtrl())
        direction =
            calcBulletAngleQuat(*unit.ActionCtrl()->getAttackCtrl(), event.rotation, *unit.transform()) * direction;
    bullet->setDirection(direction);

    // Bullet2 and BulletShotGun follow the attach flag of the event. A plain Bullet ignores that
    // flag and goes by its own trajectory: Fixed stays on the node, Satellite sets itself up, and
    // other kinds are left free.
    if (event.eventType != AttackEventType::Bullet) {
        if (event.attach) bullet->setAttachNode(&node, event.offset);
    } else if (bullet->getTrajectType() == BulletBase::Type::Fixed)
        bullet->setAttachNode(&node, event.offset);
    else if (bullet->getTrajectType() == BulletBase::Type::Satellite)
        bullet->setupSatellite();
    if (unit.LockCtrl()) bullet->setTargetBase(unit.LockCtrl()->getLockTarget());
    setupAttackParams(*bullet);

    for (const std::string& sound : event.seIds) Sound::Player::playSE(sound);
    ShotDefine::activateSkill(&unit);
}

// Without a MainCtrl or battle params the bullet keeps the attack params it had. Special attacks
// pass no weapon and scale by spDamageRatio; Ex takes the Arm weapon, Normal the Short one, both
// at scale 1.
void AttackBase::setupAttackParams(BulletBase& bullet) const {
    const UnitBattleParam* params = parentUnit_->getBattleParam();
    if (!parentUnit_->MainCtrl() || !params) return;
    const bool isSpecial = attackType_ == AttackType::Sp || attackType_ == AttackType::SpCombo;
    const WeaponPart part = attackType_ == AttackType::Ex ? WeaponPart::Arm : WeaponPart::Short;
    bullet.setupCombatAttackParams({.unit = params->getAttackParams(),
                                    .weapon = isSpecial ? nullptr : params->getWeaponParams(part),
                                    .buffs = params->buffParams.get(),
                                    .scale = isSpecial ? params->spDamageRatio : 1});
}

// Within 45 degrees straight at the target; else only part of the way there.
static Vector3 limitedAim(Vector3 forward, Vector3 toTarget) {
    // Past the limit the weight of the target shrinks as the angle grows: 90 degrees give 45 / 90
    // = 0.5, 135 give a third. The division is reached only with an angle above 45, so never with
    // 0.
    constexpr float limit = 45;
    const float angle = engine::angle(forward, toTarget);
    return angle <= limit ? toTarget.normalized() : lerp(forward, toTarget, limit / angle);
}

// The value of the event, cut down to a whole number, picks the mode: 1.9 counts as 1. Zero and
// numbers without a case use the unit's forward direction.
Vector3 AttackBase::calcBulletDirection(const AttackEvent& event, const Transform& node) const {
    enum { UnitForward, NodeForward, TargetOrNodeForward, NodeForwardLimitAngle };
    const TargetBase* target = parentUnit_->LockCtrl() ? parentUnit_->LockCtrl()->getLockTarget() : nullptr;
    // Measured from the node and not from the unit, since the bullet starts near the node. Without
    // a target it stays zero, which is why the cases that use it test the target first.
    const Vector3 toTarget = target ? target->transform()->position() - node.position() : Vector3();
    switch (int(event.value)) {
    case NodeForward: return node.forward();
    case TargetOrNodeForward: return target ? toTarget.normalized() : node.forward();
    case NodeForwardLimitAngle: return target ? limitedAim(node.forward(), toTarget) : node.forward();
    default: return parentUnit_->transform()->forward();
    }
}

// The same on every device: the generator has the command's seed.
Quaternion AttackBase::calcBulletAngleQuat(AttackCtrl& attackCtrl, Vector3 rotate, const Transform& parentNode) {
    // Two draws in two statements keep their order fixed; inside one expression the compiler could
    // choose it, and the same seed could then give other angles. With rotate.x at 10 the shot
    // turns between -10 and 10 about the up axis.
    const float aside = attackCtrl.Xorshift().range(-rotate.x, rotate.x);
    const float up = attackCtrl.Xorshift().range(-rotate.y, rotate.y);
    return Quaternion::about(parentNode.up(), aside) * Quaternion::about(parentNode.right(), up);
}
