/*
 * Gathers outgoing packets about units and declares what happens to each kind on arrival. All but
 * the decoys rest on PacketQueue, which takes one packet at a time, while DecoyCommandContainer
 * keeps, measures, writes and clears a list of its own. For unit statuses and added objects
 * deserialize is empty, so their arrival changes nothing.
 */
#pragma once
#include "battle/sync/DecoyCommandPacket.h"
#include "battle/sync/PlayerBadStatusPacket.h"
#include "battle/sync/ShotCommandPacket.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/sync/UnitPackets.h"
#include "net/realtime/sync/ContainerBase.h"

// The commands about characters and what they make. They come back to their sender too, whose own units ignore them.
namespace Common::Network {

class TransformSceneObjectContainer : public PacketQueue<TransformSceneObjectPacket> {
public:
    using PacketQueue::PacketQueue;
    void updateTransformObject(TransformSceneObjectPacket packet) { add(std::move(packet)); }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

class UnitStatusContainer : public PacketQueue<UnitStatusPacket> { // nobody acts on it
public:
    using PacketQueue::PacketQueue;
    void requestUpdateUnitStatus(UnitStatusPacket packet) { add(std::move(packet)); }
    void deserialize(Synchronizer2&, const NetCommand&) override {}
};

class AddSceneObjectContainer : public PacketQueue<AddSceneObjectPacket> { // each device makes its objects itself
public:
    using PacketQueue::PacketQueue;
    void requestAddObject(AddSceneObjectPacket packet) { add(std::move(packet)); }
    void deserialize(Synchronizer2&, const NetCommand&) override {}
};

class DeleteSceneObjectContainer : public PacketQueue<DeleteSceneObjectPacket> {
public:
    using PacketQueue::PacketQueue;
    void requestDeleteObject(DeleteSceneObjectPacket packet) { add(std::move(packet)); }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

class ShotCommandContainer : public PacketQueue<ShotCommandPacket> {
public:
    static constexpr int SHOTMAX = 5; // one more fits into a buffer
    using PacketQueue::PacketQueue;
    // The limit goes to addUpTo, whose answer the caller gets unchanged.
    bool requestShotCommand(ShotCommandPacket packet) { return addUpTo(SHOTMAX, std::move(packet)); }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

class SkillCommandContainer : public PacketQueue<SkillCommandPacket> {
public:
    using PacketQueue::PacketQueue;
    // There is no limit here. The comma drops whatever add returns, and the caller hears true for
    // each packet.
    bool requestSkillCommand(SkillCommandPacket packet) { return add(std::move(packet)), true; }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

class PlayerBadStatusContainer : public PacketQueue<PlayerBadStatusPacket> {
public:
    static constexpr int BADSTATUSMAX = 5; // one more fits into a buffer
    using PacketQueue::PacketQueue;
    bool requestBadStatus(PlayerBadStatusPacket packet) { return addUpTo(BADSTATUSMAX, std::move(packet)); }
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
};

// All decoys travel in one command.
class DecoyCommandContainer : public ContainerBase {
public:
    // Bytes that one decoy packet takes when written. emit, BufferSize and deserialize all count
    // with it, so it must change together with the packet's written form, or reads would start in
    // the wrong place.
    static constexpr int FixSize = 14;
    using ContainerBase::ContainerBase;
    // Appends to what is waiting, without a limit or a search for duplicates: calls with 2 and 3
    // packets before the next emit make one command of 5.
    void addPacketList(const std::vector<DecoyCommandPacket>& packets) {
        sendList_.insert(sendList_.end(), packets.begin(), packets.end());
    }
    bool IsUpdate() const { return !sendList_.empty(); }
    // Must agree with emit, which writes nothing for an empty list and otherwise a head before the
    // body. 3 packets need 42 bytes and HEADER_SIZE.
    int BufferSize() const override { return IsUpdate() ? int(sendList_.size()) * FixSize + HEADER_SIZE : 0; }
    // Drops the waiting packets unsent. After sending it isn't needed, since emit empties the list
    // itself.
    void clear() override { sendList_.clear(); }
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;

private:
    // Holds outgoing decoys only; received ones go straight to the DecoyManager.
    std::vector<DecoyCommandPacket> sendList_;
};

}
