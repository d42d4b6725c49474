#pragma once
#include "net/realtime/sync/ContainerBase.h"
#include <functional>
#include <unordered_map>

namespace Common::Network {

struct RoomSettingHostPacket {
    int32_t uid = 0, questType = 0;
    std::string sectionId;
    static auto fields(auto& p) { return std::tie(p.uid, p.questType, p.sectionId); }
};
struct RoomInfoUpdatePacket {
    int32_t uid = -1;
    static auto fields(auto& p) { return std::tie(p.uid); }
};

// What the host of a room tells everybody, again and again until all have said its number after him. One at a time.
template <class Packet>
class RoomNotice {
public:
    using Done = std::function<void(const Packet&)>;

    RoomNotice(char hostCode, char clientCode) : hostCode_(hostCode), clientCode_(clientCode) {}

    bool request(Done done); // false while another one is under way
    bool IsUpdateSendHost() const { return isUpdateSendHost_; }
    bool IsUpdateRecieveHost() const { return isUpdateRecieveHost_; } // one has come that nobody has taken
    void IsUpdateRecieveHost(bool value) { isUpdateRecieveHost_ = value; }
    const Packet& RecieveRoomSetting() const { return recieveHost_; }

    int BufferSize() const;
    void emit(RTC::Protocol::Packer& packer);
    void deserializeHost(Synchronizer2& sync, const NetCommand& command);
    void deserializeClient(Synchronizer2& sync, const NetCommand& command);
    void removeMember(const std::string& user) { recieveList_.erase(user); }
    void forgetLast(); // another host counts from the beginning

protected:
    Packet settingHost_;
    std::function<void()> onNews_;

private:
    bool checkSync(const Synchronizer2& sync) const;

    const char hostCode_, clientCode_;
    int32_t nowCount_ = 0, lastUid_ = -1, acknowledged_ = -1;
    bool isUpdateSendHost_ = false, isUpdateRecieveHost_ = false, isUpdateSendClient_ = false;
    Packet recieveHost_;
    std::unordered_map<std::string, int32_t> recieveList_; // what each member has said after him
    Done done_;
};

// Which quest the room plays.
class RoomSettingContainer : public RoomNotice<RoomSettingHostPacket> {
public:
    RoomSettingContainer() : RoomNotice('V', 'v') {}
    using RoomUpdateFunc = Done;
    void setup(int questType, const std::string& sectionId) { settingHost_ = {0, questType, sectionId}; }
    bool requestUpdateRoomSetting(int questType, const std::string& sectionId, RoomUpdateFunc callback);
    void addMember(const Synchronizer2& sync); // the host tells her
};

// The room's conditions have changed at the server.
class RoomInfoUpdateContainer : public RoomNotice<RoomInfoUpdatePacket> {
public:
    RoomInfoUpdateContainer() : RoomNotice('W', 'w') {}
    bool requestUpdate(std::function<void()> callback);
    bool registRecieveCallback(std::function<void()> callback) { return onNews_ = std::move(callback), true; }
};

}
