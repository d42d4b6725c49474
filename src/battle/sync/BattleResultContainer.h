/*
 * Sends this player's result of a stage and files the results that arrive by their sender.
 * setMyResult() stores the own result but leaves IsUpdate alone; emit() writes it without
 * discarding it, so it can be sent again until initMyResult() or clear(). A later packet from the
 * same sender replaces the earlier one.
 */
#pragma once
#include "battle/sync/BattleResultPacketClient.h"
#include "net/realtime/sync/ContainerBase.h"
#include <optional>
#include <unordered_map>

namespace Common::Network {

// What each player has done, once a stage is over.
class BattleResultContainer : public ContainerBase {
public:
    using ContainerBase::ContainerBase;

    void setMyResult(const BattleResultPacketClient& result) { myResult_ = result; }
    void initMyResult() { myResult_.reset(); } // what others have sent stays
    bool IsEnableMyResult() const { return bool(myResult_); }
    const BattleResultPacketClient* getResultPacketClient(const std::string& user) const {
        const auto found = resultList_.find(user);
        return found == resultList_.end() ? nullptr : &found->second;
    }

    // The 16 bytes are the four int values of the packet, 4 each; one more int there needs 4 more
    // here.
    int BufferSize() const override { return myResult_ ? HEADER_SIZE + 16 : 0; }
    void clear() override { myResult_.reset(), resultList_.clear(); }
    void emit(RTC::Protocol::Packer& packer) override {
        IsUpdate = false;
        if (!myResult_) return;
        head(packer, RTC::Protocol::sizeOf(*myResult_));
        RTC::Protocol::write(packer, *myResult_);
    }
    void deserialize(Synchronizer2&, const NetCommand& command) override {
        BattleResultPacketClient result;
        if (command.read(result)) resultList_[command.sender] = result;
    }
    void removeMember(const std::string& user) override { resultList_.erase(user); }

    bool IsUpdate = false;

private:
    std::optional<BattleResultPacketClient> myResult_;
    std::unordered_map<std::string, BattleResultPacketClient> resultList_;
};

}
