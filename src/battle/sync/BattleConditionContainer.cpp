/*
 * Spreads the host's word about a battle and tracks who has repeated it. setMyGameProgress()
 * numbers the word, emit() sends it from the host and its echo from guests, and deserialize()
 * files what came under its sender. Comparing those counters with hostCounter_ tells who still
 * lacks the latest word, and isSameHostStatus() ends the request once nobody does.
 */
#include "battle/sync/BattleConditionContainer.h"
#include "base/Convert.h"
#include "battle/sync/Synchronizer2.h"

namespace Common::Network {

std::vector<int64_t> BattleConditionPacket::Members() const { return {members.begin(), std::ranges::find(members, 0)}; }

void BattleConditionContainer::setMyGameProgress(const std::string& gameId, bool isOutside,
                                                 const std::vector<int64_t>& members) {
    myStatus_ = {++hostCounter_, isOutside, gameId, {}};
    // At most four ids fit. Fewer leave zeros behind them, where Members() stops: {5, 7, 0, 0}
    // gives 5 and 7.
    std::copy_n(members.begin(), std::min(members.size(), myStatus_.members.size()), myStatus_.members.begin());
    IsRequest = true;
}

bool BattleConditionContainer::isSameHostStatus(const Synchronizer2& sync) {
    const auto* members = sync.MemberList();
    if (!sync.IsGameHost() || !members) return true;
    for (const Synchronizer2::Member& member : *members)
        if (!isKnownTo(member.Id)) return false;
    IsRequest = false;
    return true;
}

bool BattleConditionContainer::isKnownTo(const std::string& userId) const {
    const auto status = statusList_.find(userId);
    return status != statusList_.end() && status->second->counter == hostCounter_;
}

// After the battle he announces that there is none, which nobody has to say after him.
bool BattleConditionContainer::isAwaited(const std::string& userId) const {
    return IsRequest && !myStatus_.gameId.empty() && !isKnownTo(userId);
}

bool BattleConditionContainer::isJoinBattle(const std::string& userId) const {
    const int64_t id = base::tryParse<int64_t>(userId).value_or(0);
    return id && !hostStatus_->gameId.empty() && std::ranges::count(hostStatus_->Members(), id) > 0;
}

void BattleConditionContainer::clear() {
    *hostStatus_ = myStatus_ = {};
    // hostCounter_ is kept, so that the next word still gets a higher number than any before it.
    statusList_.clear();
    IsRequest = IsUpdate = IsRecieve = false;
}

// Everybody else says the host's word after him.
const BattleConditionPacket& BattleConditionContainer::toSend() const {
    const auto* sync = Synchronizer2::Instance();
    return sync && sync->IsGameHost() ? myStatus_ : *hostStatus_;
}

int BattleConditionContainer::BufferSize() const { return HEADER_SIZE + RTC::Protocol::sizeOf(toSend()); }

void BattleConditionContainer::emit(RTC::Protocol::Packer& packer) {
    const BattleConditionPacket& condition = toSend();
    head(packer, RTC::Protocol::sizeOf(condition));
    RTC::Protocol::write(packer, condition);
    IsUpdate = false;
}

void BattleConditionContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    BattleConditionPacket condition;
    if (!command.read(condition)) return;
    // Taken before the record is overwritten: hostStatus_ may already point to that same record,
    // and then the comparison at the end would never find a newer word.
    const int before = hostStatus_->counter;
    auto& record = statusList_[command.sender];
    if (!record) record = std::make_shared<BattleConditionPacket>();
    *record = condition;
    if (!sync.isGameHost(command.sender)) return;
    if (!sync.IsGameHost()) IsUpdate = true;
    // An empty word doesn't raise IsRecieve, yet hostStatus_ shows it if it already points to this
    // record.
    if (condition.gameId.empty() || condition.Members().empty()) return;
    hostStatus_ = record;
    if (condition.counter > before) IsRecieve = true;
}

}
