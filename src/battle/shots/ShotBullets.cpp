// One bullet of an event, from its pool to its muzzle flash.
#include "base/Convert.h"
#include "battle/SoundGap.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotSpread.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/QuaternionHelper.h"
#include "engine/Transform.h"
#include "sound/Player.h"

using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

// An enemy shoots where its node points. For others the body counts, so a node turned by a pose
// doesn't turn the shot.
Vector3 ShotDefine::getForward(UnitBase* parent, Transform* node) {
    return (parent->EnemyBase() ? node : parent->transform())->forward();
}
void ShotDefine::activateSkill(UnitBase* parent) {
    if (parent && parent->SkillCtrl()) parent->SkillCtrl()->activatePassiveSkillAttackTiming();
}

// --- where it leaves from, and where to

static Vector3 aimOf(const ShotDefine::BulletOrder& order, const BulletBase& bullet, Vector3 position) {
    // The first rule that fits wins: a fixed event follows its node even if there is a target.
    const ShotEvent& evt = *order.evt;
    if (evt.fixForward) return order.node->forward();
    TargetBase* target = order.targetBase;
    // A target inside the minimum range is not aimed at: with a minimum of 5 and a target 3 away,
    // the bullet takes the order's own forward.
    if (!target || engine::distance(target->transform()->position(), position) < bullet.getRangeMin())
        return order.forward;
    // A negative owLimitAngle means that the event sets none and the limit of the shot params
    // holds. Zero is a real limit.
    return bullet.CalcDeviationForward(
        {.forward = order.forward,
         .nodePosition = position,
         .target = target,
         .limitAngle = evt.owLimitAngle >= 0 ? evt.owLimitAngle : order.shotParams->limitAngle,
         .deviation = order.shotParams->deviation});
}

// The bullets of one event can stand in a ring around the aim.
static Vector3 ringOffset(const ShotDefine::BulletOrder& order, Vector3 aim) {
    const Vector3 offset = order.evt->bulletOffset;
    if (offset == Vector3()) return {};
    // Bullet 2 of 8 stands at 90 degrees. The division is done in float so that counts such as 7
    // keep their fraction.
    const float angle = order.shotSpread->count() * 360 / float(order.shotSpread->maxCount());
    // Read from the right: the offset is first brought from the node's axes into the world, then
    // turned about the aim.
    return Quaternion::about(aim, angle) * order.node->rotation() * offset;
}

static void startTrajectory(const ShotDefine::BulletOrder& order, BulletBase& bullet, Vector3 position,
                            Vector3 direction) {
    const ShotEvent& evt = *order.evt;
    Transform* node = order.node;
    // Types not named here need nothing more than the position and direction that createBullet has
    // already set.
    switch (bullet.getTrajectType()) {
    case BulletType::Fixed:
        // A fixed bullet that isn't attached stays where it was put and doesn't follow the node.
        if (!evt.attach) return;
        return bullet.setAttachNode(
            node, {.offset = evt.nodeOffset,
                   .rotation = evt.bulletAngleType != ShotBulletAngleType::None
                                   ? Sub::QuaternionHelper::LookRotationFrom(node->rotation(), direction)
                                   : Quaternion::fromTo(node->forward(), direction),
                   .lookTarget = evt.attachLookTarget,
                   .endLifeTimeEffect = evt.attachEndLifetimeEffect});
    case BulletType::Satellite: return bullet.setupSatellite();
    case BulletType::GhostTarget:
        return bullet.setupGhostTarget(ShotDefine::calcGhostTarget(
            position, order.targetBase, direction, *order.shotSpread, {bullet.getRangeMin(), bullet.getRangeMax()}));
    default: return;
    }
}

// --- what is seen and heard at the muzzle

static void playSounds(BulletBase& bullet, const std::vector<base::Hash>& ids) {
    UnitBase* shooter = bullet.getOwnerUnit();
    const UnitBase* player = UnitManager::currentPlayer();
    // Shots of the player's funnels count as the player's own. The default of null can't match by
    // mistake, because player has been tested first.
    const bool isOwn = player && (shooter == player || FunnelCtrl::getFunnelPlayerUnit(shooter, nullptr) == player);
    for (const base::Hash id : ids)
        if (SoundGap::passes(id, isOwn)) bullet.AddShootSE(Sound::Player::playSE(id));
}

static void playMuzzle(const ShotDefine::BulletOrder& order, BulletBase& bullet, Vector3 position, Vector3 aim) {
    // Without an effect manager there is no flash and no cartridge, but the sounds further down
    // are still played.
    EffectManager* effects = EffectManager::Instance();
    if (effects && !bullet.getMuzzleEffectId().empty())
        effects->requestMuzzleFlashEffect(order.node, {.id = bullet.getMuzzleEffectId(),
                                                       .position = position,
                                                       .lookAt = aim,
                                                       .scale = bullet.getMuzzleEffectScale()});
    playSounds(bullet, bullet.getMuzzleSeIds());

    const BulletParams* params = bullet.getBulletParams();
    if (!effects || !params || params->cartridgeType == BulletCartridgeType::None ||
        !BulletManager::Instance()->ShellPtcl())
        return;
    // The cartridge leaves from a node of its own, found by the muzzle node's name. If the name
    // has no match, or the model lacks that node, none is thrown.
    const std::string name = ShotDefine::shotNodeToCartridgeNode(order.node->object()->name());
    const Transform* node =
        name.empty() ? nullptr : order.shotCtrl->getNode(order.parent, order.parent->transform(), name, false);
    if (!node) return;
    const auto& values = params->cartridgeParams;
    // Both values may be missing from the table: the kind is then 0 and the force 0.5.
    effects->requestCartridgeEffect(node, {.kind = values.size() > 0 ? base::toInteger<int>(values[0]) : 0,
                                           .position = node->position(),
                                           .direction = node->forward(),
                                           .force = values.size() > 1 ? values[1] : 0.5f});
}

// Those who decide by themselves see it coming.
static void warnTarget(const TargetBase* target, BulletBase& bullet) {
    UnitBase* unit = target ? target->getUnitBase() : nullptr;
    if (!UnitActionUtility::isValid(unit)) return;
    // The logic may sit in the main controller or in the enemy part, so both are asked. A unit
    // with neither isn't told of the bullet.
    const bool decides =
        (unit->MainCtrl() && unit->MainCtrl()->LogicCtrl()) || (unit->EnemyBase() && unit->EnemyBase()->LogicCtrl());
    if (decides) unit->addAimBullet(&bullet);
}

// --- the bullet

engine::Object* ShotDefine::createBullet(const BulletOrder& order) {
    const ShotEvent& evt = *order.evt;
    UnitBase* parent = order.parent;
    Transform* node = order.node;
    ShotCtrl& shotCtrl = *order.shotCtrl;
    engine::Object* object = BulletManager::Instance()->allocBullet(evt.effectId, order.attribute, order.parentBullet);
    // The pool may give nothing. This returns before activateSkill, so a shot without a bullet
    // sets off no skill, and callers have to expect null.
    if (!object) return nullptr;
    activateSkill(parent);

    Vector3 position = node->position() + node->rotation() * evt.nodeOffset;
    // The first bullet leaves exactly from the offset and the later ones are scattered around it,
    // along the node's axes.
    if (order.index != 0 && evt.randomNodeOffset != Vector3())
        position += node->rotation() * shotCtrl.RandomVector(evt.randomNodeOffset);
    auto& bullet = *object->get<BulletBase>();
    bullet.play(evt.eventType == ShotEventType::BulletEffect);
    // Worked out before the ring offset is added, because the ring needs the aim as its axis. It
    // also means that the place in the ring doesn't change the aim, so the bullets don't converge
    // on the target.
    const Vector3 aim = aimOf(order, bullet, position);
    position += ringOffset(order, aim);

    FunnelCtrl* funnel = parent->FunnelCtrl();
    // What a funnel fires counts for the command that launched it, not for the command of the
    // event it runs.
    const int root = shotCtrl.getRootCommandId(funnel ? funnel->deriveCommandId() : evt.commandId);
    // The alternative state alone isn't enough: the root command must also be a shot or a special
    // one, so other attacks made meanwhile don't count as such.
    const bool isAltShot = (funnel ? funnel->IsAltShotFunnel() : shotCtrl.IsExecSpAltShot()) &&
                           (isShotCategoryCommandId(root) || isSpCommand(root));
    const UnitBattleParam* battleParam = parent->getBattleParam();
    bullet.setOwnerUnit(parent);
    bullet.setOwnerLevel(parent);
    bullet.setUndeletable(order.shotParams->undeletable);
    bullet.setShotCtrl(shotCtrl.shared_from_this());
    bullet.skillPointRatio(evt.skillPointRatio);
    bullet.BadstatusWreakListAdd(battleParam ? &battleParam->buffParams->badStatusWreakList : nullptr);
    bullet.BadstatusWreakListDamageRatioAdd(battleParam ? &battleParam->buffParams->badStatusDamageRatioWreakList
                                                        : nullptr);
    const BulletBase* from = order.parentBullet;
    // A bullet born of another keeps that one's cause, whatever command is running by now.
    bullet.ShotCause(from ? from->ShotCause() : getShotCause(root, evt.part != ExShotPart::None, isAltShot));
    bullet.ShotCauseAttribute(order.attribute);

    bullet.setPosition(position);
    bullet.setupSkillBuff(root, from, from ? from->BuffBulletParams() : nullptr, isAltShot);
    const Quaternion angle = calcBulletAngleQuat(shotCtrl, evt, node);
    // The spread is applied to the aim first, and the event's angle then turns the result.
    const Vector3 direction = angle * calcDirection(aim, *order.shotSpread);
    bullet.setDirection(direction);
    bullet.setTargetBase(order.targetBase);
    startTrajectory(order, bullet, position, direction);
    // A child takes its attack values from the bullet it came from. Otherwise they are worked out
    // from the shooter and the event.
    if (from)
        bullet.setupChildAttackParams(from->getBulletAttackParams(), from->Attribute2ndAttack());
    else
        setBulletAttackParams(&bullet, parent, evt);
    // The bullet can outlive its shooter, so the callback holds a Ref and tests it at each hit.
    if (UnitMainCtrl* main = parent->MainCtrl())
        bullet.addDamageCallback = [main = engine::Ref<UnitMainCtrl>(main)](BulletBase* by, UnitBase* target,
                                                                            float damage, Vector3 hitPosition) {
            if (main) main->onAddDamage(by, target, damage, hitPosition);
        };
    // Comes after the owner, target, direction, attack values and callback have been set; a new
    // setter belongs above it.
    bullet.setupFinish();

    playMuzzle(order, bullet, position, aim);
    parent->setShotWarning();
    // A second set of sounds, from the event; those played in playMuzzle belong to the bullet.
    playSounds(bullet, evt.seIds);
    warnTarget(order.targetBase, bullet);
    activateSkill(parent);
    return object;
}

// --- what it hits with

void ShotDefine::setBulletAttackParams(BulletBase* bullet, UnitBase* parent, const ShotEvent& evt) {
    // Three kinds of shooter are tried in turn: a unit with a main controller, a funnel, and then
    // whatever is left, which is treated as an enemy. The order matters for a unit that fits more
    // than one.
    const UnitBattleParam* params = parent->getBattleParam();
    if (!params) return;
    const auto withWeapon = [&](WeaponPart part) {
        bullet->setupShotAttackParams(
            {.unit = params->attackParams, .weapon = params->getWeaponParams(part), .buffs = params->buffParams.get()});
    };
    const auto withSpecial = [&] {
        bullet->setupShotAttackParams(
            {.unit = params->attackParams, .buffs = params->buffParams.get(), .scale = params->spDamageRatio});
    };
    if (parent->MainCtrl()) {
        // A part named by the event goes before the command, so a leg or arm shot uses that weapon
        // even during a special.
        if (evt.part == ExShotPart::Leg) return withWeapon(WeaponPart::Leg);
        if (evt.part == ExShotPart::Arm) return withWeapon(WeaponPart::Arm);
        const ShotCtrl* shot = parent->ActionCtrl() ? parent->ActionCtrl()->getShotCtrl() : nullptr;
        // Without an action controller the event's own command is taken as the root, and the shot
        // can't be an alternative one.
        const int root = shot ? shot->getRootCommandId(evt.commandId) : evt.commandId;
        const bool isAltShot = shot && shot->IsExecSpAltShot() && isShotCategoryCommandId(root);
        // An alternative shot is reckoned like a special: by spDamageRatio and without a weapon.
        return isSpCommand(root) || isAltShot ? withSpecial() : withWeapon(commandIdToWeaponPart(root));
    }
    if (FunnelCtrl* funnel = parent->FunnelCtrl()) {
        const int command = funnel->deriveCommandId();
        isSpCommand(command) ? withSpecial() : withWeapon(commandIdToWeaponPart(command));
        // Replaces the cause that createBullet has set before. This one is built from the funnel's
        // command as it stands, not from its root.
        return bullet->ShotCause(getShotCause(command, evt.part != ExShotPart::None, funnel->IsAltShotFunnel()));
    }
    bullet->setupEnemyAttackParams(params->attackParamsEn, params->buffParams.get());
}

void ShotDefine::shotRecoil(UnitBase* parent, const ShotEvent& evt, int count, bool force) {
    // The count starts at 0: of three shots, 0 is the first and 2 the last. A single shot is both,
    // so types 1 and 2 push alike.
    const bool isLast = count >= evt.count - 1, isFirst = count < 1;
    // Type 1 pushes on the first shot, 2 on the last and 3 on each. The force flag overrides the
    // type, but not a recoilForce of zero or less.
    const bool isPushed =
        force || evt.recoilType == 3 || (evt.recoilType == 2 && isLast) || (evt.recoilType == 1 && isFirst);
    if (!parent || !isPushed || evt.recoilForce <= 0) return;
    float pct = 0;
    const ShotCtrl* shot = parent->ActionCtrl() ? parent->ActionCtrl()->getShotCtrl() : nullptr;
    if (shot && parent->getBattleParam()) {
        const int root = shot->getRootCommandId(evt.commandId);
        // The buff is looked up by root command. An alternative shot gets none and keeps the plain
        // force.
        if (!isShotCategoryCommandId(root) || !shot->IsExecSpAltShot())
            pct = parent->getBattleParam()->buffParams->getShotRecoilForcePct(root);
    }
    // The percentage is a fraction: a force of 10 with 0.2 pushes with 12. The push goes towards
    // the back of the body, wherever the shot was aimed.
    parent->setKnockBackParams(evt.recoilForce * (1 + pct), parent->transform()->rotation() * -Vector3::forward(),
                               false);
}
