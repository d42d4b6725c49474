/*
 * Repeats a host's notice until all members have answered with its number, and gives those answers
 * on the receiving side. request() numbers the packet and raises the flag that makes emit() write
 * it again on each call. deserializeHost() stores it at the receiver and queues the answer;
 * deserializeClient() collects the answers and ends the sending. BufferSize() goes by the same
 * flags as emit(), so it has to be asked before emit() lowers one.
 */
#include "battle/sync/RoomNotices.h"
#include "battle/sync/Synchronizer2.h"

namespace Common::Network {

static void writeCommand(RTC::Protocol::Packer& packer, char code, const auto& payload) {
    packer.write(int16_t(RTC::Protocol::sizeOf(payload) + ContainerBase::HEADER_SIZE));
    packer.write(uint8_t(code));
    RTC::Protocol::write(packer, payload);
}

template <class Packet>
bool RoomNotice<Packet>::request(Done done) {
    if (isUpdateSendHost_) return false;
    settingHost_.uid = nowCount_++;
    isUpdateSendHost_ = true;
    done_ = std::move(done);
    return true;
}

template <class Packet>
int RoomNotice<Packet>::BufferSize() const {
    return (isUpdateSendHost_ ? RTC::Protocol::sizeOf(settingHost_) + ContainerBase::HEADER_SIZE : 0) +
           (isUpdateSendClient_ ? 4 + ContainerBase::HEADER_SIZE : 0);
}

template <class Packet>
void RoomNotice<Packet>::emit(RTC::Protocol::Packer& packer) {
    if (isUpdateSendHost_) writeCommand(packer, hostCode_, settingHost_);
    // The answer goes out once per notice received; if it is lost, the repeated notice asks for it
    // again.
    if (std::exchange(isUpdateSendClient_, false)) writeCommand(packer, clientCode_, acknowledged_);
}

template <class Packet>
void RoomNotice<Packet>::deserializeHost(Synchronizer2& sync, const NetCommand& command) {
    Packet notice;
    if (!sync.isHostsWord(command) || !command.read(notice)) return;
    recieveHost_ = notice;
    isUpdateSendClient_ = true;
    acknowledged_ = notice.uid;
    if (std::exchange(lastUid_, notice.uid) == notice.uid) return; // a repeat
    isUpdateRecieveHost_ = true;
    if (const auto tell = onNews_) tell();
}

template <class Packet>
void RoomNotice<Packet>::deserializeClient(Synchronizer2& sync, const NetCommand& command) {
    int32_t uid = 0;
    if (!command.read(uid)) return;
    recieveList_[command.sender] = uid;
    if (!isUpdateSendHost_ || !checkSync(sync)) return;
    isUpdateSendHost_ = false;
    // The flag is down and done_ empty before the call, so the callback can request the next
    // notice at once. It gets the notice last received here, not settingHost_.
    if (const Done done = std::exchange(done_, nullptr)) done(recieveHost_);
}

template <class Packet>
bool RoomNotice<Packet>::checkSync(const Synchronizer2& sync) const {
    const auto* members = sync.MemberList();
    return members && std::ranges::all_of(*members, [&](const Synchronizer2::Member& member) {
               const auto said = recieveList_.find(member.Id);
               return said != recieveList_.end() && said->second == settingHost_.uid;
           });
}

template <class Packet>
void RoomNotice<Packet>::forgetLast() {
    // With -1 a new host's first number, 0, isn't taken for a repeat. nowCount_ keeps counting,
    // and done_ goes uncalled.
    lastUid_ = acknowledged_ = -1;
    isUpdateSendHost_ = isUpdateSendClient_ = isUpdateRecieveHost_ = false;
    recieveList_.clear();
    done_ = nullptr;
}

template class RoomNotice<RoomSettingHostPacket>;
template class RoomNotice<RoomInfoUpdatePacket>;

bool RoomSettingContainer::requestUpdateRoomSetting(int questType, const std::string& sectionId,
                                                    RoomUpdateFunc callback) {
    // This test must precede setup(), which overwrites settingHost_ and sets its uid to 0 while
    // members may still be answering the old number.
    if (IsUpdateSendHost()) return false;
    setup(questType, sectionId);
    return request(std::move(callback));
}

void RoomSettingContainer::addMember(const Synchronizer2& sync) {
    if (sync.IsGameHost()) request(nullptr);
}

bool RoomInfoUpdateContainer::requestUpdate(std::function<void()> callback) {
    return request([callback = std::move(callback)](const RoomInfoUpdatePacket&) {
        if (callback) callback();
    });
}

}
