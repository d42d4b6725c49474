/*
 * Exchanges the state of enemies between host and guests. For bosses, requestUpdateBossStatus()
 * queues packets that emitHost() sends; deserialize() queues an acknowledgement and passes
 * GroupUnit enemies on to UnitManager, and deserializeSyncCache() gathers the acknowledgements
 * until isSyncStarted() can say yes. For small enemies the guests apply the host's states, while
 * damage goes the other way and is limited by believed() before the host adds it. The running
 * sizes have to follow the queues, and are reset with them.
 */
#include "battle/sync/EnemyContainers.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

namespace Common::Network {

using RTC::Protocol::Packer;

// --- bosses

constexpr size_t LeastTargetLength = 8; // shorter names are filled up with blanks

static std::string padded(std::string text) {
    text.resize(std::max(text.size(), LeastTargetLength), ' ');
    return text;
}

int BossStatusPacket::Size() const {
    // Must count just what pack() writes, blanks included: for two hps, the name "Boss" and no
    // place it is uid.Size() + 1 + 8 + 2 + 8 + 8 + 1, so uid.Size() + 28.
    return uid.Size() + 1 + int(hps.size()) * 4 + 2 + int(std::max(tgt.size(), LeastTargetLength)) + 8 + 1 +
           (place ? 28 : 0);
}

void BossStatusPacket::pack(Packer& packer) const {
    uid.pack(packer);
    packer.write(opt());
    for (const float hp : hps) packer.write(hp);
    packer.write(padded(tgt));
    packer.write(act);
    packer.write(inc);
    packer.write(bool(place));
    if (place) RTC::Protocol::write(packer, *place);
}

void BossStatusPacket::unpack(Packer& packer) {
    uid.unpack(packer);
    const uint8_t opt = packer.read_byte();
    isHost = opt & isHostBit_g;
    // The byte shares isHostBit_g with the number of hps, so the bit has to be masked out before
    // the rest can serve as a count.
    hps.resize(opt & ~isHostBit_g);
    for (float& hp : hps) RTC::Protocol::read(packer, hp);
    packer.read(tgt);
    // Takes away the blanks that padded() added, and leading ones too. A name of blanks alone ends
    // up empty: erase() removes it all, and then npos + 1 wraps to 0.
    tgt.erase(0, std::min(tgt.size(), tgt.find_first_not_of(' ')));
    tgt.resize(tgt.find_last_not_of(' ') + 1);
    packer.read(act);
    packer.read(inc);
    packer.read_bool() ? RTC::Protocol::read(packer, place.emplace()) : place.reset();
}

void BossStatusContainer::requestUpdateBossStatus(BossStatusPacket packet) {
    // The count must fit into the opt byte beside isHostBit_g, so hps beyond the 127th are
    // dropped.
    if (packet.hps.size() > 127) packet.hps.resize(127);
    bossStatusSize_ += packet.Size() + ContainerBase::HEADER_SIZE;
    bossStatusList_.push_back(std::move(packet));
}

bool BossStatusContainer::isSyncStarted(const ObjId& uid) const {
    const auto cache = syncCacheList_.find(uid.Id());
    return cache != syncCacheList_.end() && cache->second.isReceive;
}

void BossStatusContainer::clear() {
    bossStatusList_.clear();
    syncStatusList_.clear();
    bossStatusSize_ = syncStatusSize_ = 0;
    syncCacheList_.clear();
}

static void writeEach(Packer& packer, const auto& packets, char code) {
    for (const auto& packet : packets) {
        packer.write(int16_t(RTC::Protocol::sizeOf(packet) + ContainerBase::HEADER_SIZE));
        packer.write(uint8_t(code));
        RTC::Protocol::write(packer, packet);
    }
}

void BossStatusContainer::emitHost(Packer& packer) {
    writeEach(packer, bossStatusList_, code_);
    bossStatusList_.clear();
    bossStatusSize_ = 0;
}

void BossStatusContainer::emitClient(Packer& packer) {
    // Until IsupdateSyncStatus is set, the acknowledgements stay queued for a later call.
    if (!IsupdateSyncStatus) return;
    writeEach(packer, syncStatusList_, syncCode_);
    syncStatusList_.clear();
    syncStatusSize_ = 0;
    IsupdateSyncStatus = false;
}

// A guest's hits on an enemy and its parts: no more than their life, and no more than anybody can do.
static std::vector<float> believed(Synchronizer2& sync, const NetCommand& command, const ObjId& uid,
                                   std::vector<float> damages) {
    const UnitBase* unit = UnitManager::Instance()->getEnemy(uid);
    std::vector<float> life;
    if (unit && unit->EnemyBase()) unit->EnemyBase()->GetHitPoints(life, false);
    // Missing entries become 0, so hits on an unknown enemy, or on parts it doesn't have, are held
    // to 0: damages of {50, 30} against a life of {40} are cut to {40, 0}.
    life.resize(damages.size());
    for (size_t i = 0; i < damages.size(); ++i)
        damages[i] = sync.believedDamage(command, std::min(damages[i], life[i]));
    return damages;
}

void BossStatusContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    BossStatusPacket packet;
    if (!ContainerBase::IsInBattle() || !command.read(packet)) return;
    if (packet.isHost && !sync.isHostsWord(command)) return;
    // Acknowledged before the kind of enemy is looked at, so that an answer also goes out for
    // those that are not applied here.
    syncStatusList_.push_back({packet.uid});
    syncStatusSize_ += packet.uid.Size() + ContainerBase::HEADER_SIZE;
    if (packet.uid.ManageType() != ObjId::ManagedType::GroupUnit) return;
    if (!packet.isHost) packet.hps = believed(sync, command, packet.uid, std::move(packet.hps));
    const auto place = packet.place.value_or(EnemyPlace());
    UnitManager::Instance()->updateBossStatus({packet.uid.Id(), packet.isHost, packet.hps, packet.tgt, packet.act,
                                               packet.inc, bool(packet.place), place.pos, place.rot});
}

// Worked out each time: the last one who was missing may have left meanwhile.
void BossStatusContainer::deserializeSyncCache(Synchronizer2& sync, const NetCommand& command) {
    BossStatusSyncPacket packet;
    if (!ContainerBase::IsInBattle() || !command.read(packet)) return;
    SyncStatusCache& cache = syncCacheList_[packet.uid.Id()];
    const auto hasSeen = [&](const std::string& id) {
        return std::ranges::find(cache.memberList, id) != cache.memberList.end();
    };
    if (!hasSeen(command.sender)) cache.memberList.push_back(command.sender);
    const auto* members = sync.MemberList();
    // Members who are no longer in the room aren't waited for, and without a member list one
    // acknowledgement is enough.
    cache.isReceive = !members || std::ranges::all_of(*members, [&](const Synchronizer2::Member& member) {
        return !sync.isExistRoomMember(member.Id) || hasSeen(member.Id);
    });
}

// --- small enemies

void EnemyStatusContainer::requestAddEnemyStatus(const EnemyStatusPacket& packet) {
    myEnemyStatus_.push_back(packet);
    bufferSize_ += packet.Size();
    IsUpdate = true;
}

void EnemyStatusContainer::clear() {
    myEnemyStatus_.clear();
    bufferSize_ = HEADER_SIZE + 1;
    IsUpdate = isDivideSend_ = false;
}

void EnemyStatusContainer::write(Packer& packer, const std::vector<EnemyStatusPacket>& packets) const {
    int size = 1;
    for (const EnemyStatusPacket& packet : packets) size += packet.Size();
    head(packer, size);
    packer.write(uint8_t(packets.size()));
    for (const EnemyStatusPacket& packet : packets) packet.pack(packer);
}

void EnemyStatusContainer::emit(Packer& packer) {
    // Below SEND_MAX everything goes at once. Otherwise the queue is split: of 20 packets with 3
    // important ones, those 3 and 4 others go now, and isDivideSend_ lets the next call send the
    // remaining 13 together with whatever has been added.
    if (int(myEnemyStatus_.size()) < SEND_MAX || isDivideSend_) {
        write(packer, myEnemyStatus_);
        return clear();
    }
    write(packer, takeImportant());
    // Counted anew from what is left, because takeImportant() has removed packets whose sizes were
    // in the sum.
    bufferSize_ = HEADER_SIZE + 1;
    for (const EnemyStatusPacket& packet : myEnemyStatus_) bufferSize_ += packet.Size();
    IsUpdate = isDivideSend_ = !myEnemyStatus_.empty();
}

// From the last to the first: all that are important, then others until there are seven.
std::vector<EnemyStatusPacket> EnemyStatusContainer::takeImportant() {
    std::vector<EnemyStatusPacket> taken;
    for (const bool isImportant : {true, false})
        for (size_t i = myEnemyStatus_.size(); i-- > 0;) {
            if (isImportant ? !myEnemyStatus_[i].isImportant : taken.size() >= size_t(SEND_MAX / 2)) continue;
            taken.push_back(std::move(myEnemyStatus_[i]));
            // Going backwards, erase() moves only packets that this pass has looked at already, so
            // none is skipped.
            myEnemyStatus_.erase(myEnemyStatus_.begin() + ptrdiff_t(i));
        }
    return taken;
}

// A count, then as many packets. All of them are read before the first one counts.
template <class Packet>
static std::vector<Packet> readCounted(const NetCommand& command) {
    struct List {
        std::vector<Packet> packets;
        void unpack(Packer& packer) {
            for (int count = packer.read_byte(); count > 0; --count)
                RTC::Protocol::read(packer, packets.emplace_back());
        }
    } list;
    // If the record can't be read to its end, the packets read so far are thrown away and the
    // callers' loops have nothing to do.
    return command.read(list) ? std::move(list.packets) : std::vector<Packet>();
}

void EnemyStatusContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    if (sync.IsGameHost() || !sync.isHostsWord(command) || !IsInBattle()) return;
    for (const EnemyStatusPacket& packet : readCounted<EnemyStatusPacket>(command)) {
        UnitBase* unit = UnitManager::Instance()->getEnemy(packet.uid);
        EnemyBase* enemy = unit ? unit->EnemyBase() : nullptr;
        // An enemy that doesn't exist here is passed over; the rest of the list still applies.
        if (!enemy) continue;
        unit->setHitPoint(packet.hp);
        // It is told again and again where the enemy began its action; by now it is elsewhere.
        if (packet.pos && packet.data1 && packet.data1->increment != enemy->playLogicIncrement())
            enemy->setSynchroTransform(*packet.pos - unit->transform()->position(), {});
        if (packet.targetUid && unit->LockCtrl()) unit->LockCtrl()->setLockTarget(packet.targetUid->Id(), true);
        if (packet.data1) enemy->SetLogicActionSync(packet.data1->index, packet.data1->increment);
    }
}

void EnemyDamageContainer::addDamage(const EnemyDamagePacket& packet) {
    damageList_.push_back(packet);
    bufferSize_ += RTC::Protocol::sizeOf(packet);
    IsUpdate = true;
}

void EnemyDamageContainer::clear() {
    damageList_.clear();
    bufferSize_ = HEADER_SIZE + 1;
    IsUpdate = false;
}

void EnemyDamageContainer::emit(Packer& packer) {
    // The header needs the sum before clear() resets it. The count byte is part of the length,
    // HEADER_SIZE isn't.
    head(packer, bufferSize_ - HEADER_SIZE);
    packer.write(uint8_t(damageList_.size()));
    for (const EnemyDamagePacket& packet : damageList_) RTC::Protocol::write(packer, packet);
    clear();
}

void EnemyDamageContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    // Damage is added on the host alone; guests learn the outcome from the hit points in
    // EnemyStatusPacket.
    if (!sync.IsGameHost() || !IsInBattle()) return;
    for (const EnemyDamagePacket& packet : readCounted<EnemyDamagePacket>(command)) {
        UnitBase* unit = UnitManager::Instance()->getEnemy(packet.uid);
        if (unit && unit->EnemyBase())
            unit->EnemyBase()->AddDamages(believed(sync, command, packet.uid, {packet.damage}), 0);
    }
}

void EnemyBadStatusContainer::deserialize(Synchronizer2&, const NetCommand& command) {
    EnemyBadStatusPacket packet;
    if (!IsInBattle() || !command.read(packet)) return;
    UnitBase* unit = UnitManager::Instance()->getEnemy(packet.target);
    // The enemy may be missing here or have no control for bad status; then the packet is dropped.
    if (unit && unit->BadStatusCtrl()) unit->BadStatusCtrl()->receiveEnemyBadStatus(packet);
}

}
