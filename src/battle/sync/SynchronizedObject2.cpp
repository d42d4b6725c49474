/*
 * Links a player's character with its copies on other devices. On the device that plays it,
 * eachUpdate() packs place, life, target, movement and charge into one packet at each send time,
 * while shots and bad statuses go out when requested. On a copy the recv methods pass what arrives
 * to the unit's controllers, and they ignore it on a local character. setup() decides which side
 * this object is on, and has to run before anything is sent by eachUpdate().
 */
#include "battle/sync/SynchronizedObject2.h"
#include "battle/Battle.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/sync/PlayerBadStatusPacket.h"
#include "battle/sync/ShotCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/sync/UnitPackets.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(SynchronizedObject2)

using namespace Common::Network;

void SynchronizedObject2::setup(bool isLocal, const ObjId& objId, const std::string& unitCode, bool isRegister) {
    isLocal_ = isLocal;
    UnitCode = unitCode;
    uid = objId;
    // The id that comes back replaces objId. isLocal_ and UnitCode must be set by now, as
    // registerSceneObject() uses them.
    if (isRegister) uid = registerSceneObject();
    isSetup_ = true;
}

ObjId SynchronizedObject2::registerSceneObject() {
    auto* others = Synchronizer2::Instance();
    if (!others) return uid;
    // A copy is registered here without being announced; announcing is left to the device that
    // plays the character.
    if (isLocal_) others->addSceneObject(uid, UnitCode, transform()->localPosition(), transform()->localRotation());
    return others->registerSceneObject(uid, object());
}

void SynchronizedObject2::unregisterSceneObject() {
    auto* others = Synchronizer2::Instance(); // when the scene goes, it may have gone first
    // Another object may be registered under this uid by now; the comparison keeps the end of this
    // one from removing that one.
    if (others && others->findSceneObject(uid) == object()) others->unregisterSceneObject(uid, 0);
}

// --- where she is

void SynchronizedObject2::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!isSetup_ || !isLocal_ || !battle || !Common::AppTime::Instance()->IsSendTime()) return;
    if (battle->IsinBattle() || battle->IsDemoBossWarning()) updateTransform();
}

void SynchronizedObject2::updateTransform() {
    auto* others = Synchronizer2::Instance();
    if (!isLocal_ || !others) return;
    TransformSceneObjectPacket packet;
    packet.uid = uid;
    packet.time = Common::AppTime::Instance()->PlayTime();
    packet.pos = transform()->localPosition();
    packet.rot = transform()->localRotation();
    if (auto* unit = get<UnitBase>()) {
        packet.isAlive = unit->isAlive;
        packet.hitPoint = unit->getHitPoint();
        if (const auto* lock = unit->LockCtrl()) packet.lockTargetId = lock->getLockTargetId();
        if (const auto* move = unit->MoveCtrl()) {
            packet.moveForce = move->getRequestMoveForce();
            packet.moveDir = move->getMoveDirection();
            packet.isDash = move->isDash();
            packet.isStep = move->isStep();
        }
        if (const auto* charge = unit->ChargeCtrl()) packet.chargeState = uint8_t(charge->getChargeState());
    }
    others->updateTransformSceneObject(std::move(packet));
}

void SynchronizedObject2::recvTransform(const TransformSceneObjectPacket& packet) {
    const Battle* battle = Battle::Instance();
    // During a demo the copies are left alone, except in the boss warning, when eachUpdate() sends
    // as well.
    if (isLocal_ || (battle && battle->IsDemo() && !battle->IsDemoBossWarning())) return;
    auto* unit = get<UnitBase>();
    if (!unit) return;
    // The triggers need the old isAlive, so this comes before it is overwritten. They fire on a
    // change: alive here and dead in the packet sets OnDeadTrigger, and the next packet saying
    // dead sets nothing.
    if (auto* main = unit->MainCtrl(); main && packet.isAlive != unit->isAlive)
        (packet.isAlive ? main->OnResurrectTrigger : main->OnDeadTrigger) = true;
    unit->isAlive = packet.isAlive;
    unit->setHitPoint(packet.hitPoint);
    if (auto* lock = unit->LockCtrl()) lock->setReceiveTarget(packet.lockTargetId);
    if (auto* move = unit->MoveCtrl()) {
        // Packets sent during one step all say isStep, so a step is started just where the copy
        // isn't stepping yet; otherwise it follows the position and direction sent.
        if (packet.isStep && !move->isStep())
            move->requestStepMove(packet.moveDir);
        else
            move->requestMoveReceive(packet.pos, packet.moveDir, packet.moveForce, packet.isDash);
    }
    // The byte comes from another device, so it is checked before the cast; a value above Reset
    // leaves the old state.
    if (auto* charge = unit->ChargeCtrl(); charge && packet.chargeState <= uint8_t(ChargeState::Reset))
        charge->setChargeState(ChargeState(packet.chargeState));
}

// --- what she does, and what happens to her

void SynchronizedObject2::requestActionCommand(int type, int command, engine::Vector3 dir, uint32_t seed,
                                               uint16_t flag) {
    // Type and command are cut to one byte each, so they must lie in 0 to 255; 256 would arrive as
    // 0.
    if (auto* others = Synchronizer2::Instance())
        others->requestShotCommand({uid, uint8_t(type), uint8_t(command), dir, seed, flag});
}

void SynchronizedObject2::recvShotCommand(const ShotCommandPacket& packet) {
    auto* unit = isLocal_ ? nullptr : get<UnitBase>();
    if (unit && unit->ActionCtrl()) unit->ActionCtrl()->receiveActionCommand(packet);
}

void SynchronizedObject2::requestBadStatus(const std::string& statusId, float blowForce, float blowTime,
                                           engine::Vector3 blowVector) {
    if (auto* others = Synchronizer2::Instance())
        others->requestBadStatus({uid, statusId, blowForce, blowTime, blowVector});
}

void SynchronizedObject2::recvBadStatus(const PlayerBadStatusPacket& packet) {
    auto* unit = isLocal_ ? nullptr : get<UnitBase>();
    if (unit && unit->BadStatusCtrl()) unit->BadStatusCtrl()->receiveBadStatus(packet);
}
