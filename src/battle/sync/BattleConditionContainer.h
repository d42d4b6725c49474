#pragma once
#include "net/realtime/sync/ContainerBase.h"
#include <array>
#include <unordered_map>

namespace Common::Network {

// What the server has told the host about a battle.
struct BattleConditionPacket {
    static constexpr int MEMBER_MAX = 4;

    int32_t counter = 0;
    bool isOutside = false; // the quest is over by now
    std::string gameId;     // "": there is no battle
    std::array<int64_t, MEMBER_MAX> members{};

    std::vector<int64_t> Members() const; // up to the first empty place
    static auto fields(auto& p) { return std::tie(p.counter, p.isOutside, p.gameId, p.members); }
};

// The host repeats it until everybody has said it after him.
class BattleConditionContainer : public ContainerBase {
public:
    using ContainerBase::ContainerBase;

    void setMyGameProgress(const std::string& gameId, bool isOutside, const std::vector<int64_t>& members);
    bool isSameHostStatus(const Synchronizer2& sync); // all have it
    bool isAwaited(const std::string& userId) const;  // the host can't go on without her word
    bool isJoinBattle(const std::string& userId) const;
    const BattleConditionPacket& HostStatus() const { return *hostStatus_; }

    int BufferSize() const override;
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
    void removeMember(const std::string& user) override { statusList_.erase(user); }

    bool IsRequest = false, IsUpdate = false;
    bool IsRecieve = false; // there is a newer one

private:
    bool isKnownTo(const std::string& userId) const; // the host's last word
    const BattleConditionPacket& toSend() const;

    // What counts is the host's own record: it changes with his next word.
    std::shared_ptr<BattleConditionPacket> hostStatus_ = std::make_shared<BattleConditionPacket>();
    BattleConditionPacket myStatus_;
    std::unordered_map<std::string, std::shared_ptr<BattleConditionPacket>> statusList_;
    int hostCounter_ = 0;
};

}
