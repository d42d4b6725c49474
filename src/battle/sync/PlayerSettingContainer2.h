#pragma once
#include "base/OrderedMap.h"
#include "net/realtime/PlayerSettingPacket.h"
#include "net/realtime/sync/ContainerBase.h"
#include <array>
#include <functional>
#include <unordered_map>

namespace UserData {
class User;
}

namespace Common::Network {

// Who the players of the room are and with which characters they come. Each sends his own until all have confirmed it.
class PlayerSettingContainer2 : public ContainerBase {
public:
    static constexpr int MAX_PLAYER_NUM = 4;
    static constexpr char confirmCode_ = 'p';
    template <class T>
    using Slots = std::array<T, MAX_PLAYER_NUM>;

    using ContainerBase::ContainerBase;

    void requestUpdate(); // sends the player's own anew
    void setRecieveCallback(std::function<void()> callback) { recieveCallback_ = std::move(callback); }
    bool IsUpdate() const { return isUpdate_; }
    void IsUpdate(bool value) { isUpdate_ = value; }
    const PlayerSettingPacket& MyStatus() const { return myStatus_; }

    // By slot, from 0. Null where nobody sits or nothing has come yet.
    const Slots<std::shared_ptr<UserData::Unit>>& RoomPlayerSettings() const { return units_; }
    const Slots<std::shared_ptr<UserData::User>>& UserInfos() const { return users_; }
    const Slots<bool>& IsAssistances() const { return isAssistances_; }
    const Slots<bool>& IsCompleteAssistance() const { return isCompleteAssistances_; }
    const std::vector<int64_t>& UserIds() const { return userIds_; }

    bool checkUpdate(); // takes what the player has chosen by now
    int BufferSize() const override;
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
    void addMember(const std::string& user) override;
    void removeMember(const std::string& user) override;

    struct Confirm {
        int64_t userId = 0; // whose setting has come
        uint32_t uid = 0;   // and which
        static auto fields(auto& p) { return std::tie(p.userId, p.uid); }
    };
    void addConfirmPacket(const std::string& memberId, uint32_t uid);
    bool IsUpdateConfirm() const { return !sendStockList_.empty(); }
    int BufferSizeConfirm() const;
    void emitConfirm(RTC::Protocol::Packer& packer);
    void deserializeConfirm(Synchronizer2& sync, const NetCommand& command);
    bool isSameAllSync() const;

private:
    bool rebuild(); // true: another player, or another character
    void tell() const;

    uint32_t uniqueId_ = 0;
    bool isUpdate_ = false;
    PlayerSettingPacket myStatus_;
    base::OrderedMap<std::string, PlayerSettingPacket> roomPlayerSettingList_; // by sender
    std::unordered_map<std::string, int> reversePlayerList_;                   // the slots of senders
    Slots<std::optional<PlayerSettingPacket>> filed_;
    Slots<std::shared_ptr<UserData::Unit>> units_;
    Slots<std::shared_ptr<UserData::User>> users_;
    Slots<bool> isAssistances_{}, isCompleteAssistances_{};
    std::vector<int64_t> userIds_;
    std::function<void()> recieveCallback_;
    base::OrderedMap<std::string, Confirm> sendStockList_;         // to be confirmed
    std::unordered_map<std::string, uint32_t> recieveConfirmList_; // what each member has confirmed
};

}
