/*
 * Acts on network commands about characters, enemies, shots, skills, bad statuses and decoys. Each
 * deserialize reads its packets, tests them against the sender or the state of the battle, and
 * hands them on to a character's SynchronizedObject2, the UnitManager, the DecoyManager or
 * applySkillCommand. What can't be read or fails a test is dropped without an answer. Only decoys
 * are also written here, because they share one command.
 */
#include "battle/sync/UnitContainers.h"
#include "battle/Battle.h"
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Object.h"

namespace Common::Network {

using Type = ObjId::ManagedType;

// Once this holds, the code below uses UnitManager::Instance() without testing it again.
bool ContainerBase::IsInBattle() { return Battle::Instance() && UnitManager::Instance(); }

// A player's character here, who belongs to the sender or to anybody, as the command wants it.
static SynchronizedObject2* findCharacter(const Synchronizer2& sync, const ObjId& id) {
    // An id of another type gives null before any lookup, so enemies and other objects never reach
    // the recv methods of a character.
    engine::Object* object = id.ManageType() == Type::Player ? sync.findSceneObject(id) : nullptr;
    return object ? object->get<SynchronizedObject2>() : nullptr;
}

void TransformSceneObjectContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    TransformSceneObjectPacket packet;
    // The read comes first, since speaksFor needs the uid that it fills in.
    if (!command.read(packet) || !sync.speaksFor(command, packet.uid)) return;
    if (auto* character = findCharacter(sync, packet.uid)) character->recvTransform(packet);
}

void DeleteSceneObjectContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    DeleteSceneObjectPacket packet;
    if (!command.read(packet) || !sync.speaksFor(command, packet.uid)) return;
    engine::Ref<engine::Object> object = sync.findSceneObject(packet.uid);
    const Type type = packet.uid.ManageType();
    if (type == Type::Default && object) {
        engine::destroy(object);
        sync.forgetSceneObject(packet.uid);
    }
    if (type == Type::GroupUnit && IsInBattle()) {
        const UnitBase* enemy = UnitManager::Instance()->getEnemy(packet.uid);
        // The return also skips forgetSceneObject below, so a refused removal leaves the id known.
        if (enemy && enemy->isSynchronize && !sync.isHostsWord(command)) return; // her hit points belong to the host
        // param arrives as a plain number, so it becomes an EnemyDestroyMode only within Normal to
        // Child.
        if (packet.param >= int(EnemyDestroyMode::Normal) && packet.param <= int(EnemyDestroyMode::Child))
            UnitManager::Instance()->removeEnemy(packet.uid.Id(), EnemyDestroyMode(packet.param));
    }
    // The player's own has gone from there already, and a new one may have taken its place since.
    if (!sync.isOwn(command)) sync.forgetSceneObject(packet.uid);
}

void ShotCommandContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    ShotCommandPacket packet;
    if (!IsInBattle() || !command.read(packet) || !sync.speaksFor(command, packet.uid)) return;
    if (auto* character = findCharacter(sync, packet.uid)) character->recvShotCommand(packet);
}

void SkillCommandContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    SkillCommandPacket packet;
    if (!UnitManager::Instance() || !command.read(packet) || !sync.speaksFor(command, packet.uid)) return;
    applySkillCommand(packet);
}

void PlayerBadStatusContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    PlayerBadStatusPacket packet;
    if (!IsInBattle() || !command.read(packet)) return; // whoever saw the hit tells it
    if (auto* character = findCharacter(sync, packet.uid)) character->recvBadStatus(packet);
}

void DecoyCommandContainer::emit(RTC::Protocol::Packer& packer) {
    if (!IsUpdate()) return;
    // The body's size comes from the count, so this must happen before the list is cleared: 3
    // packets make 3 * 14 = 42.
    head(packer, int(sendList_.size()) * FixSize);
    for (const DecoyCommandPacket& packet : sendList_) RTC::Protocol::write(packer, packet);
    sendList_.clear();
}

void DecoyCommandContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    // The count isn't sent but follows from the size: 42 bytes are 3 packets.
    std::vector<DecoyCommandPacket> packets(size_t(command.size / FixSize));
    NetCommand whole = command;
    for (DecoyCommandPacket& packet : packets) {
        // Each read starts where the last packet ended, as the copy's offset and size move on by
        // FixSize. One failed read drops the whole list, so decoys are never taken over in part.
        if (!whole.read(packet)) return;
        whole.startOffset += FixSize;
        whole.size -= FixSize;
    }
    auto* units = UnitManager::Instance();
    if (units && units->DecoyMan() && sync.isHostsWord(command)) units->DecoyMan()->receiveDecoyPacket(packets);
}

}
