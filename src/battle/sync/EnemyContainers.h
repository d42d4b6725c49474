/*
 * Declares the containers that carry boss state, small enemies' state, damage and bad statuses
 * between the battle and the network. On the sending side a request or add method takes packets in
 * and an emit writes them to a Packer; deserialize takes the commands that arrive. Sizes are kept
 * in fields, so asking for one does no work.
 */
#pragma once
#include "battle/sync/EnemyBadStatusPacket.h"
#include "battle/sync/EnemyPackets.h"
#include "net/realtime/sync/ContainerBase.h"
#include <unordered_map>

// The commands about enemies. They belong to the host: he tells how they are, and others tell him what they have hit.
namespace Common::Network {

// Has two commands, each with its own size, emit and deserialize: the boss statuses themselves,
// and the answers that tell who has seen them.
class BossStatusContainer {
public:
    static constexpr char code_ = 'h', syncCode_ = 'i';

    void requestUpdateBossStatus(BossStatusPacket packet);
    bool isSyncStarted(const ObjId& uid) const; // everybody has seen it
    int BufferSizeHost() const { return bossStatusSize_; }
    // 0 while IsupdateSyncStatus is off, whatever syncStatusSize_ holds. The host's size has no
    // such switch.
    int BufferSizeClient() const { return IsupdateSyncStatus ? syncStatusSize_ : 0; }
    void clear();
    void emitHost(RTC::Protocol::Packer& packer);
    void emitClient(RTC::Protocol::Packer& packer);
    void deserialize(Synchronizer2& sync, const NetCommand& command);
    void deserializeSyncCache(Synchronizer2& sync, const NetCommand& command);

    bool IsupdateSyncStatus = false;

private:
    struct SyncStatusCache {
        bool isReceive = false;
        std::vector<std::string> memberList; // who has seen it
    };
    std::vector<BossStatusPacket> bossStatusList_;
    std::vector<BossStatusSyncPacket> syncStatusList_;
    int bossStatusSize_ = 0, syncStatusSize_ = 0;
    std::unordered_map<std::string, SyncStatusCache> syncCacheList_;
};

// Many reports at once are spread over two buffers, the news first.
class EnemyStatusContainer : public ContainerBase {
public:
    // A packet with all its optional fields takes 28 bytes besides its two ids (8 head, 12
    // position, 8 action), so 14 of them come to 392 bytes plus the ids.
    static constexpr int SEND_MAX = 14;
    using ContainerBase::ContainerBase;

    void requestAddEnemyStatus(const EnemyStatusPacket& packet);
    bool isSendTime() const { return !isDivideSend_; }
    int BufferSize() const override { return bufferSize_; }
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;

    bool IsUpdate = false;

private:
    void write(RTC::Protocol::Packer& packer, const std::vector<EnemyStatusPacket>& packets) const;
    // Only the sending side can go by isImportant: pack leaves it out, and unpack doesn't set it.
    std::vector<EnemyStatusPacket> takeImportant();

    std::vector<EnemyStatusPacket> myEnemyStatus_;
    // Starts above the bare header, so the size alone doesn't tell whether anything waits to be
    // sent.
    int bufferSize_ = HEADER_SIZE + 1;
    bool isDivideSend_ = false;
};

class EnemyDamageContainer : public ContainerBase {
public:
    using ContainerBase::ContainerBase;

    void addDamage(const EnemyDamagePacket& packet);
    int BufferSize() const override { return bufferSize_; }
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;

    bool IsUpdate = false;

private:
    std::vector<EnemyDamagePacket> damageList_;
    int bufferSize_ = HEADER_SIZE + 1;
};

class EnemyBadStatusContainer : public PacketQueue<EnemyBadStatusPacket> {
public:
    static constexpr int BADSTATUSMAX = 5; // one more fits into a buffer
    using PacketQueue::PacketQueue;
    bool requestBadStatus(const EnemyBadStatusPacket& packet) { return addUpTo(BADSTATUSMAX, packet); }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

}
