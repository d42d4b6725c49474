/*
 * Holds players at a step of the battle until the host announces that all have reached it. A wait
 * sets myProgress_ and keeps a callback; emitClient() reports that step, deserializeClient()
 * collects the reports on the host, and when isEverybodyAt() agrees the result goes into
 * hostProgress_ for emitHost(). deserializeHost() stores the answer in decideProgress_, and
 * complete() compares that with the awaited step and runs the callback.
 */
#include "battle/sync/BattleProgressContainer.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/sync/RoomMemberInfo.h"
#include "battle/sync/Synchronizer2.h"
#include "core/RxEx.h"

namespace Common::Network {

// --- who waits

void BattleProgressContainer::waitSameAllProgress(int progress, Callback callback) {
    myProgress_ = checkMainProgress_ = progress;
    isCheck_ = true;
    callback_ = std::move(callback);
}

engine::Routine BattleProgressContainer::autoWaitSameAllProgress(int progress, Callback callback) {
    co_await RxEx::makeFromCB(
        [=, this](std::function<void()> passed) { waitSameAllProgress(progress, std::move(passed)); });
    if (callback) callback();
}

bool BattleProgressContainer::IsSameProgress(const std::string& memberId) const {
    const auto found = statusList_.find(memberId);
    return isCheck_ && found != statusList_.end() && found->second == checkMainProgress_;
}

bool BattleProgressContainer::isAwaited(const std::string& memberId) const {
    return isCheck_ && info_.IsFixedMember() && info_.isExistRoomMember(memberId) && !IsSameProgress(memberId);
}

void BattleProgressContainer::complete(const Synchronizer2& sync) {
    const bool isLeft = sync.IsOnlineMode() && !sync.IsInRoom(); // nobody will decide any more
    // The wait ends when its step is decided, when the room has been left or when no host is
    // enabled. Otherwise, say waiting for 3 with 2 decided, it goes on.
    if (!isCheck_ || (!isLeft && sync.IsEnableHost() && decideProgress_.syncProgress != checkMainProgress_)) return;
    isCheck_ = false;
    // isCheck_ and callback_ are reset before the call, so the callback may start the next wait
    // without having it wiped afterwards.
    if (const Callback callback = std::exchange(callback_, nullptr)) callback();
}

void BattleProgressContainer::clear4Area() {
    hostProgress_.isExit = hostProgress_.isRetry = false;
    hostProgress_.retryType = 0;
}

// --- what is told

static void write(RTC::Protocol::Packer& packer, char code, const auto& payload) {
    // The length counts the header as well: the int32_t of a client gives 4 + 3 = 7, as in
    // BufferSizeClient.
    packer.write(int16_t(RTC::Protocol::sizeOf(payload) + ContainerBase::HEADER_SIZE));
    packer.write(uint8_t(code));
    RTC::Protocol::write(packer, payload);
}

void BattleProgressContainer::emitClient(RTC::Protocol::Packer& packer) {
    write(packer, clientCode_, myProgress_);
    IsUpdateClient = false;
}

void BattleProgressContainer::emitHost(RTC::Protocol::Packer& packer) {
    const Battle* battle = Battle::Instance();
    const auto* lead = battle ? battle->ProgressMan() : nullptr;
    hostProgress_.isExit = lead && (battle->IsExit() || lead->IsGivenUp()); // the last battle's doesn't count
    hostProgress_.isRetry = lead && battle->IsRetry();
    hostProgress_.retryType = lead ? uint8_t(battle->RetryType()) : 0;
    write(packer, hostCode_, hostProgress_);
    IsUpdateHost = false;
}

void BattleProgressContainer::deserializeClient(Synchronizer2& sync, const NetCommand& command) {
    int32_t progress = 0;
    if (!command.read(progress)) return;
    statusList_[command.sender] = progress;
    if (sync.IsOnlineMode() && !sync.IsInRoom()) return complete(sync);
    if (!sync.IsGameHost() || !isEverybodyAt(progress)) return;
    hostProgress_.isSynced = true;
    hostProgress_.syncProgress = progress;
}

bool BattleProgressContainer::isEverybodyAt(int progress) const {
    // A step already announced isn't agreed on again, so late repeats of the same report change
    // nothing.
    if (!info_.IsHost() || progress == hostProgress_.syncProgress) return false;
    const auto* room = WebSocketServer::Instance();
    if (!info_.IsOnlineMode() || !room) return true;
    if (!info_.IsFixedMember()) return false;
    for (int slot = 1; slot <= 4; ++slot) {
        const std::string id = info_.slot2Id(slot);
        // Empty, absent or disabled slots are passed over, so a player who has gone doesn't hold
        // up the rest.
        if (id.empty() || !room->isInRoomSlot(slot) || !info_.IsEnablePlayerSlot(slot)) continue;
        const auto status = statusList_.find(id);
        // The step must match exactly: with reports of 3, 3 and 2, neither 3 nor 2 is agreed on.
        if (status == statusList_.end() || status->second != progress) return false;
    }
    return true;
}

void BattleProgressContainer::deserializeHost(Synchronizer2& sync, const NetCommand& command) {
    BattleProgressHostPacket progress;
    if (!sync.isHostsWord(command) || !command.read(progress)) return;
    decideProgress_ = progress;
    if (Battle* battle = Battle::Instance(); battle && battle->ProgressMan()) {
        if (progress.isExit) battle->ProgressMan()->exitWithHost();
        if (progress.isRetry) battle->end(BattleOutcome::Retried, progress.retryType);
    }
    complete(sync);
}

}
