/*
 * Sends the player's own setting to the room and keeps everybody's by slot. checkUpdate fills
 * myStatus_, which BufferSize and emit then use. On arrival deserialize queues a confirmation and
 * files the setting, and rebuild derives the arrays that the getters show from filed_.
 * Confirmations go back by emitConfirm; deserializeConfirm notes them and ends the sending once
 * all members have confirmed the current uniqueId_.
 */
#include "battle/sync/PlayerSettingContainer2.h"
#include "app/OptionParameters.h"
#include "base/Convert.h"
#include "battle/sync/Synchronizer2.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Common::Network {

using RTC::Protocol::Packer;

// --- one setting

int PlayerSettingPacket::Size() const { return 24 + int(playerName.size()) + (unit ? unit->Size() : 0); }

// The order must be the same as in unpack. A unit is required here, though Size copes without one;
// emit doesn't get this far without it, since BufferSize is then 0.
void PlayerSettingPacket::pack(Packer& packer) const {
    packer.write(uniqueId);
    packer.write(userId);
    packer.write(playerName);
    packer.write(playerLv);
    packer.write(playerMultiLv);
    packer.write(title.value);
    packer.write(isAssistance);
    packer.write(isCompleteAssistance);
    unit->pack(packer);
}

void PlayerSettingPacket::unpack(Packer& packer) {
    packer.read(uniqueId);
    packer.read(userId);
    packer.read(playerName);
    packer.read(playerLv);
    packer.read(playerMultiLv);
    packer.read(title.value);
    packer.read(isAssistance);
    packer.read(isCompleteAssistance);
    // Copies of the setting share this pointer, in roomPlayerSettingList_, filed_ and units_, so
    // each packet gets a unit of its own.
    unit = std::make_shared<UserData::Unit>();
    unit->unpack(packer);
}

// --- the player's own

static int ownSlot() { return Synchronizer2::BattlePlayerSlotNum(); }

void PlayerSettingContainer2::requestUpdate() {
    isUpdate_ = true;
    // Makes all earlier confirmations stale, because isSameAllSync wants exactly this number.
    ++uniqueId_;
}

bool PlayerSettingContainer2::checkUpdate() {
    const auto* sync = Synchronizer2::Instance();
    // isUpdate_ stays set when this returns early, so a request made before there is a room or a
    // slot waits for them.
    if (!sync || !sync->IsInRoom() || !isUpdate_ || ownSlot() < 1) return false;
    const auto status = UserStatus::Instance();
    const auto party = status->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    const auto unit = party ? party->getPlayerSetting(0) : nullptr;
    if (!unit || !unit->Character()) return false;
    // Receivers drop a setting whose unit names another player than the sender.
    unit->playerId = sync->UserNameId();
    const UserData::User& user = status->userData;
    const auto options = Singleton<Config::OptionParameters>::Instance();
    myStatus_ = {.uniqueId = uniqueId_,
                 .userId = user.UserId(),
                 .playerName = user.Name().value_or(""),
                 .playerLv = int16_t(user.Level()),
                 .playerMultiLv = int16_t(user.MultiLevel()),
                 .title = user.Title(),
                 .isAssistance = options->IsBattleOperationAssistance.value(),
                 .isCompleteAssistance = options->IsCompleteBattleOperation.value(),
                 .unit = unit};
    return true;
}

int PlayerSettingContainer2::BufferSize() const {
    // 0 until checkUpdate has found a unit. emit asks the same question, so size and output agree.
    return myStatus_.unit && ownSlot() >= 1 ? myStatus_.Size() + HEADER_SIZE : 0;
}

void PlayerSettingContainer2::emit(Packer& packer) {
    if (BufferSize() == 0) return;
    head(packer, myStatus_.Size());
    myStatus_.pack(packer);
}

// --- everybody's

void PlayerSettingContainer2::tell() const {
    // Called through a copy, so the function stays alive even if the callback replaces itself or
    // calls clear.
    if (const auto callback = recieveCallback_) callback();
}

void PlayerSettingContainer2::deserialize(Synchronizer2& sync, const NetCommand& command) {
    PlayerSettingPacket setting;
    if (!command.read(setting)) return;
    const std::string owner = std::to_string(setting.unit->playerId);
    if (std::to_string(setting.userId) != command.sender || owner != command.sender) return; // nobody speaks for others
    addConfirmPacket(command.sender, setting.uniqueId);

    const auto* members = sync.MemberList();
    // Drops the sender's earlier setting and those of people who are no longer members. Without a
    // member list only the sender's goes.
    roomPlayerSettingList_.eraseIf([&](const auto& entry) {
        const int64_t id = entry.second.userId;
        return id == setting.userId || (members && std::ranges::find(*members, std::to_string(id),
                                                                     &Synchronizer2::Member::Id) == members->end());
    });
    roomPlayerSettingList_.set(command.sender, setting);
    const auto* room = WebSocketServer::Instance();
    const int slot = room ? room->Id2Slot(owner) : -1;
    // Slots count from 1 and the arrays from 0: slot 3 is filed at 2. reversePlayerList_ keeps the
    // 3, and removeMember subtracts again.
    if (slot >= 1 && slot <= MAX_PLAYER_NUM) {
        filed_[size_t(slot) - 1] = setting;
        reversePlayerList_[command.sender] = slot;
    }
    if (rebuild()) tell();
}

bool PlayerSettingContainer2::rebuild() {
    bool isChanged = false;
    userIds_.clear();
    for (size_t i = 0; i < filed_.size(); ++i) {
        const auto& setting = filed_[i];
        if (setting) {
            // Must be compared before the old values are overwritten. With the same hash, a new
            // name or level still gets into users_ but isn't reported as a change.
            isChanged |= !users_[i] || (units_[i] && units_[i]->hash != setting->unit->hash);
            users_[i] = std::make_shared<UserData::User>();
            users_[i]->updateParams(*setting);
            if (userIds_.size() < roomPlayerSettingList_.size()) userIds_.push_back(setting->userId);
        } else {
            isChanged |= users_[i] || units_[i];
            users_[i] = nullptr;
        }
        units_[i] = setting ? setting->unit : nullptr;
        isAssistances_[i] = setting && setting->isAssistance;
        isCompleteAssistances_[i] = setting && setting->isCompleteAssistance;
    }
    // Pads with 0 for settings whose senders have no slot: three settings, two of them filed, give
    // two ids and a 0.
    userIds_.resize(roomPlayerSettingList_.size());
    return isChanged;
}

// The newcomer has confirmed nothing yet, so the own setting goes out again under a new number,
// and everybody has to confirm that one.
void PlayerSettingContainer2::addMember(const std::string&) {
    tell();
    requestUpdate();
}

void PlayerSettingContainer2::removeMember(const std::string& user) {
    // If he comes back, an old confirmation must not count for him.
    recieveConfirmList_.erase(user);
    roomPlayerSettingList_.erase(user);
    if (const auto slot = reversePlayerList_.find(user); slot != reversePlayerList_.end()) {
        filed_[size_t(slot->second) - 1].reset();
        reversePlayerList_.erase(slot);
        rebuild();
    }
    tell();
}

void PlayerSettingContainer2::clear() {
    uniqueId_ = 0;
    roomPlayerSettingList_ = {};
    reversePlayerList_.clear();
    sendStockList_ = {};
    recieveConfirmList_.clear();
    filed_ = {};
    // With filed_ empty this empties the arrays too. Its result is ignored, so the callback
    // doesn't hear of it.
    rebuild();
    recieveCallback_ = nullptr;
}

// --- confirmations

void PlayerSettingContainer2::addConfirmPacket(const std::string& memberId, uint32_t uid) {
    // A newer number replaces one that still waits, so only the latest setting of a member is
    // confirmed.
    sendStockList_.set(memberId, {base::tryParse<int64_t>(memberId).value_or(0), uid}); // keeps its place
}

int PlayerSettingContainer2::BufferSizeConfirm() const {
    // 12 bytes each, 8 for userId and 4 for uid: two confirmations take 24 and the header.
    // deserializeConfirm walks in the same steps.
    return IsUpdateConfirm() && ownSlot() >= 1 ? int(sendStockList_.size()) * 12 + HEADER_SIZE : 0;
}

void PlayerSettingContainer2::emitConfirm(Packer& packer) {
    if (BufferSizeConfirm() == 0) return;
    head(packer, int(sendStockList_.size()) * 12, confirmCode_);
    for (const auto& [member, confirm] : sendStockList_) RTC::Protocol::write(packer, confirm);
    sendStockList_ = {};
}

void PlayerSettingContainer2::deserializeConfirm(Synchronizer2& sync, const NetCommand& command) {
    const auto* room = WebSocketServer::Instance();
    if (!room || !room->isExistRoomMember(command.sender)) return;
    // One command confirms the settings of several players; only entries that name this player
    // count. A rest of less than 12 bytes is ignored.
    for (NetCommand left = command; left.size >= 12; left.startOffset += 12, left.size -= 12) {
        Confirm confirm;
        if (left.read(confirm) && std::to_string(confirm.userId) == sync.UserName())
            recieveConfirmList_[command.sender] = confirm.uid;
    }
    if (isUpdate_ && isSameAllSync()) isUpdate_ = false;
}

bool PlayerSettingContainer2::isSameAllSync() const {
    const auto* sync = Synchronizer2::Instance();
    const auto* members = sync ? sync->MemberList() : nullptr;
    // An empty member list counts as agreed, a missing one doesn't. With uniqueId_ at 5, a member
    // who has confirmed 4 keeps the sending going.
    return members && std::ranges::all_of(*members, [&](const Synchronizer2::Member& member) {
               const auto confirmed = recieveConfirmList_.find(member.Id);
               return confirmed != recieveConfirmList_.end() && confirmed->second == uniqueId_;
           });
}

}
