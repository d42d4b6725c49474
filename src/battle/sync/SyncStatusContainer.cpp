/*
 * Brings the devices to the same main status in two rounds. emit() sends what this device wants
 * and whether it has seen all the others want it too; at the host it first calls decide(), which
 * puts the status agreed on and the bits of those present into the same packet. deserialize()
 * takes that decision from the host's packet and calls the callback waiting for it.
 * waitSyncFunction() wraps this waiting for a coroutine.
 */
#include "battle/sync/SyncStatusContainer.h"
#include "base/Convert.h"
#include "battle/sync/Synchronizer2.h"
#include "net/realtime/SyncStatus.h"

namespace Common::Network {

SyncStatusContainer::~SyncStatusContainer() = default; // the synchroniser has cleared it: that calls back

// --- who waits

bool SyncStatusContainer::setSyncMainStatusCallback(int status, Callback callback) {
    if (syncCallbackList_.find(status)) return false;
    syncCallbackList_.set(status, std::move(callback));
    return true;
}

// The list is already empty when the old callbacks are destroyed, which may itself give a waiter
// its answer.
void SyncStatusContainer::clearSyncMainStatusCallback() { std::exchange(syncCallbackList_, {}); }

engine::Routine SyncStatusContainer::waitSyncFunction(int status, Callback callback) {
    const auto answer = std::make_shared<std::optional<bool>>();
    // Whoever lets go of the callback without a call has given the answer, too.
    std::shared_ptr<void> dropped(nullptr, [answer](void*) { *answer = answer->value_or(false); });
    if (!setSyncMainStatusCallback(status, [answer, dropped](bool isAgreed) { *answer = isAgreed; })) {
        if (callback) callback(false); // somebody waits for it already, and goes on waiting
        co_return;
    }
    // From here on the registered callback alone keeps the guard alive. When the list lets go of
    // it uncalled, the deleter answers false; after a call value_or() keeps the answer given.
    dropped = nullptr;
    requestMainStatus_ = status;
    co_await engine::until([&] { return answer->has_value(); });
    clearSyncMainStatusCallback();
    if (callback) callback(**answer);
}

void SyncStatusContainer::clear() {
    // Taken out first and called last, so a callback finds everything reset and can register anew
    // without being wiped.
    const auto callbacks = std::exchange(syncCallbackList_, {});
    myStatus_ = {};
    statusList_.clear();
    requestMainStatus_ = requestChatStatus_ = syncHostStatus_ = lastHostMainStatus_ = 0;
    syncHostFlag_ = lastHostFlag_ = 0;
    stockMemberList_.clear();
    for (const auto& [status, callback] : callbacks) callback(false);
}

// --- what the others want

const SyncStatusPacket* SyncStatusContainer::getMainStatus(const std::string& user) const {
    const auto found = statusList_.find(user);
    return found == statusList_.end() ? nullptr : &found->second;
}

bool SyncStatusContainer::isEverybody(const Synchronizer2& sync,
                                      const std::function<bool(const SyncStatusPacket&)>& test) const {
    const auto* members = sync.MemberList();
    return !members || std::ranges::all_of(*members, [&](const Synchronizer2::Member& member) {
        const SyncStatusPacket* status = getMainStatus(member.Id);
        return member.Id == sync.UserName() || (status && test(*status));
    });
}

void SyncStatusContainer::emit(RTC::Protocol::Packer& packer) {
    Synchronizer2& sync = *Synchronizer2::Instance();
    const int wanted = requestMainStatus_;
    // Compared with the status sent last, before that is overwritten, so a new wish first goes out
    // without the flag. With 2 sent last and 3 wanted now, this packet says 3 with flag 0, and the
    // next one can say flag 1.
    myStatus_.flag = myStatus_.mainStatus == wanted &&
                     isEverybody(sync, [&](const SyncStatusPacket& status) { return status.mainStatus == wanted; });
    myStatus_.mainStatus = wanted;
    myStatus_.chatStatus = requestChatStatus_;
    if (sync.IsGameHost()) decide(sync);
    head(packer, RTC::Protocol::sizeOf(myStatus_));
    RTC::Protocol::write(packer, myStatus_);
    IsUpdate = false;
}

void SyncStatusContainer::decide(Synchronizer2& sync) {
    const int wanted = requestMainStatus_;
    // Who isn't ready needs nobody's consent. Then they can agree once more on what they had agreed on last.
    const bool isAgreed = wanted == int(SyncStatus::NotReady) ||
                          (myStatus_.flag && (!sync.IsEnableHost() || isEverybody(sync, [&](const auto& status) {
                               return status.flag == 1 && status.mainStatus == wanted;
                           })));
    // An agreement is recorded once, with those present at that moment. Until the next one the
    // host repeats it in its packets, so a device that missed one still learns of it.
    if (isAgreed && wanted != lastHostMainStatus_) {
        lastHostMainStatus_ = wanted;
        lastHostFlag_ = sync.calcExistMemberFlag();
        if (const auto* members = sync.MemberList()) {
            stockMemberList_.clear();
            for (const auto& member : *members)
                stockMemberList_.push_back(base::tryParse<int64_t>(member.Id).value_or(0));
        }
    }
    myStatus_.hostMainStatus = lastHostMainStatus_;
    myStatus_.hostFlag = lastHostFlag_;
}

void SyncStatusContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    SyncStatusPacket status;
    if (!command.read(status)) return;
    statusList_[command.sender] = status;
    if (!sync.isGameHost(command.sender)) return;
    if (status.hostMainStatus == int(SyncStatus::NotReady)) sync.forgetGame();
    if (status.hostMainStatus == syncHostStatus_) return;
    // Where this fails syncHostStatus_ stays as it was, so the host's next packet is tried again
    // instead of passing for a repeat.
    if (!sync.IsExistRoomMemberFlag(status.hostFlag, Synchronizer2::BattlePlayerSlotNum())) return;
    syncHostStatus_ = status.hostMainStatus;
    syncHostFlag_ = status.hostFlag;
    const Callback* waiting = syncCallbackList_.find(syncHostStatus_);
    if (!waiting) return;
    const Callback callback = *waiting; // it may begin to wait for the next one
    syncCallbackList_.erase(syncHostStatus_);
    callback(true);
}

}
