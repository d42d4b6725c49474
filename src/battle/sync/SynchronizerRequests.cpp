// What the battle and the room page ask of the synchroniser: each request goes to one container.
#include "base/Convert.h"
#include "battle/sync/SynchronizerContainers.h"
#include "net/realtime/SyncStatus.h"
#include "user/User.h"

using namespace Common::Network;

// The letters have to match those the containers write. A new kind needs its case here as well, or
// its commands are dropped silently by the default. sync goes along so that a container can ask
// about the room and about who may say what.
void Synchronizer2::Containers::dispatch(Synchronizer2& sync, const NetCommand& command) {
    switch (command.commType) {
    case 's': return syncStatus.deserialize(sync, command);
    case 'l': return battleCondition.deserialize(sync, command);
    // For G, V and W the upper case is the host's half and the lower case the client's. P and p
    // differ: a setting and its confirmation.
    case 'G': return battleProgress.deserializeHost(sync, command);
    case 'g': return battleProgress.deserializeClient(sync, command);
    case 'c': return areaStatus.deserialize(sync, command);
    case 'J': return result.deserialize(sync, command);
    case 'P': return playerSetting.deserialize(sync, command);
    case 'p': return playerSetting.deserializeConfirm(sync, command);
    case 'V': return roomSetting.deserializeHost(sync, command);
    case 'v': return roomSetting.deserializeClient(sync, command);
    case 'W': return updateInfo.deserializeHost(sync, command);
    case 'w': return updateInfo.deserializeClient(sync, command);
    case 'a': return addObject.deserialize(sync, command);
    case 'd': return deleteObject.deserialize(sync, command);
    case 't': return transObject.deserialize(sync, command);
    case 'u': return unitStatus.deserialize(sync, command);
    case 'b': return shotCommand.deserialize(sync, command);
    case 'k': return skillCommand.deserialize(sync, command);
    case 'e': return badStatus.deserialize(sync, command);
    case 'o': return decoyCommand.deserialize(sync, command);
    case 'f': return enemyBadStatus.deserialize(sync, command);
    case 'h': return bossStatus.deserialize(sync, command);
    case 'i': return bossStatus.deserializeSyncCache(sync, command);
    case 'q': return enemyStatus.deserialize(sync, command);
    case 'r': return enemyDamage.deserialize(sync, command);
    default: return; // somebody newer may know more
    }
}

// --- the room

int Synchronizer2::BattlePlayerSlotNum() {
    const Synchronizer2* self = Instance();
    // Without an instance, or with neither a room nor a fixed list, the answer is 1. A fixed list
    // is asked even when there is no server. Otherwise it can be -1, if the player has no slot.
    return !self || (!self->server_ && !self->IsFixedMember()) ? 1 : self->Id2Slot(self->UserName());
}

RoomMemberInfo& Synchronizer2::MemeberInfo() { return containers_->info; }
RecieveCounter& Synchronizer2::Counter() { return containers_->checker; }
const std::string& Synchronizer2::UserName() const { return containers_->info.UserName(); }
// The id is kept as text; one that can't be read as a number gives 0.
int64_t Synchronizer2::UserNameId() const { return base::tryParse<int64_t>(UserName()).value_or(0); }
bool Synchronizer2::IsFixedMember() const { return containers_->info.IsFixedMember(); }

// The lookups below take the same three steps: the fixed list if there is one, else the room's
// present seating, else the lone player in slot 1. So once fixBattleMember has made its list, a
// battle no longer goes by who is seated in the room.
int Synchronizer2::Id2Slot(const std::string& id) const {
    if (IsFixedMember()) return containers_->info.id2Slot(id);
    return server_ ? server_->Id2Slot(id) : id == UserName() ? 1 : -1;
}

// The reverse of Id2Slot. Without a room or a list, slot 1 gives the player's own id and slot 2 an
// empty text, which callers take for nobody.
std::string Synchronizer2::Slot2Id(int slot) const {
    if (IsFixedMember()) return containers_->info.slot2Id(slot);
    return server_ ? server_->Slot2Id(slot) : slot == 1 ? UserName() : "";
}

bool Synchronizer2::isExistRoomMember(int slot) const {
    if (IsFixedMember()) return containers_->info.isExistRoomMember(slot);
    return server_ ? server_->isExistRoomMember(slot) : slot == 1;
}

// Without a room isGameHost compares with UserName, so only the player herself exists.
bool Synchronizer2::isExistRoomMember(const std::string& id) const {
    if (IsFixedMember()) return containers_->info.isExistRoomMember(id);
    return server_ ? server_->isExistRoomMember(id) : isGameHost(id);
}

bool Synchronizer2::isGameHost(const std::string& user) const {
    if (IsFixedMember()) return containers_->info.isHost(user);
    return server_ ? server_->isGameHost(user) : user == UserName();
}

// Without a room or a list the player counts as host, so requests kept for the host work in a lone
// battle too. In a room isGameHost tests the fixed list again, finds none and asks the server.
bool Synchronizer2::IsGameHost() const {
    if (IsFixedMember()) return containers_->info.IsHost();
    return !server_ || isGameHost(UserName());
}

int Synchronizer2::getFreezeSec(const std::string& user) const { return containers_->checker.getFreezeSec(user); }

// The counter's grade is capped at 2 without UDP: a 3 becomes 2, a 1 stays 1. A lone player gets
// 0, whatever she hears of herself.
int Synchronizer2::getNetworkStability(const std::string& user) const {
    if (!server_) return 0;
    return std::min(containers_->checker.getStability(user), IsEnableUDP() ? 3 : 2);
}

// An empty slot gives the same 0 as a player from whom nothing comes.
int Synchronizer2::getNetworkStability(int slot) const {
    const std::string user = Slot2Id(slot);
    return user.empty() ? 0 : getNetworkStability(user);
}

// --- waiting for each other

void Synchronizer2::requestSyncMainStatus(int status) { containers_->syncStatus.requestSyncMainStatus(status); }
void Synchronizer2::requestSyncChatStatus(int status) { containers_->syncStatus.requestSyncChatStatus(status); }
void Synchronizer2::clearSyncMainStatusCallback() { containers_->syncStatus.clearSyncMainStatusCallback(); }
bool Synchronizer2::setSyncMainStatusCallback(int status, std::function<void(bool)> callback) {
    return containers_->syncStatus.setSyncMainStatusCallback(status, std::move(callback));
}
engine::Routine Synchronizer2::autoWaitSameAllStatus(int, std::function<void(bool)> callback) {
    return containers_->syncStatus.waitSyncFunction(static_cast<int>(SyncStatus::SyncStart), std::move(callback));
}
const SyncStatusPacket* Synchronizer2::getMainStatus(const std::string& user) const {
    return containers_->syncStatus.getMainStatus(user);
}
// 0 and 5 give null without a lookup. Null has to be expected for valid slots too, as
// adjustSendRate does for slot 1.
const SyncStatusPacket* Synchronizer2::getMainStatus(int slot) const {
    return slot >= 1 && slot <= 4 ? getMainStatus(Slot2Id(slot)) : nullptr;
}
int Synchronizer2::RequestMainStatus() const { return containers_->syncStatus.RequestMainStatus(); }
int Synchronizer2::DecideMainStatus() const { return containers_->syncStatus.DecideMainStatus(); }
// Relies on the order of SyncStatus: whatever comes from PrepareStart on counts as playing, the
// same bound at which adjustSendRate raises the rate. A player whose status hasn't come isn't
// playing.
bool Synchronizer2::isPlayingBattle(const std::string& user) const {
    const SyncStatusPacket* status = getMainStatus(user);
    return status && status->mainStatus >= static_cast<int>(SyncStatus::PrepareStart);
}
const std::vector<int64_t>& Synchronizer2::StockMemberList() const { return containers_->syncStatus.StockMemberList(); }

void Synchronizer2::requestSyncMainProgress(int progress) {
    containers_->battleProgress.requestSyncMainProgress(progress);
}
void Synchronizer2::waitSameAllProgress(int progress, Callback callback) {
    containers_->battleProgress.waitSameAllProgress(progress, std::move(callback));
}
engine::Routine Synchronizer2::autoWaitSameAllProgress(int progress, Callback callback) {
    return containers_->battleProgress.autoWaitSameAllProgress(progress, std::move(callback));
}
bool Synchronizer2::IsSameProgress(int slot) const { return containers_->battleProgress.IsSameProgress(Slot2Id(slot)); }
// Without a room this also makes each frame a send tick, see eachLateUpdate.
bool Synchronizer2::IsWaitingSync() const { return containers_->battleProgress.IsWaitingSync(); }
std::vector<std::string> Synchronizer2::AwaitedMembers() const {
    std::vector<std::string> awaited;
    // A guest or a lone player gets an empty list.
    if (!IsGameHost() || !MemberList()) return awaited;
    // Goes through those in the room now, not the fixed list. A member for whom both containers
    // wait is named once, and the host herself is left out.
    for (const Member& member : *MemberList())
        if (member.Id != UserName() &&
            (containers_->battleCondition.isAwaited(member.Id) || containers_->battleProgress.isAwaited(member.Id)))
            awaited.push_back(member.Id);
    return awaited;
}

void Synchronizer2::requestUpdateGameProgress(const std::string& gameId, bool isOutsidePeriod,
                                              const std::vector<int64_t>& members) {
    // Sets the player's own side. GameId, IsOutsidePeriod and fixBattleMember read the host's
    // status instead.
    containers_->battleCondition.setMyGameProgress(gameId, isOutsidePeriod, members);
}
bool Synchronizer2::IsSameHostProgress() const { return containers_->battleCondition.isSameHostStatus(*this); }
bool Synchronizer2::IsRecieveCondition() const { return containers_->battleCondition.IsRecieve; }
// Shares its name with the question above: without an argument it reads the flag, with one it sets
// it, so that a caller can lower it once she has dealt with the news.
void Synchronizer2::IsRecieveCondition(bool value) { containers_->battleCondition.IsRecieve = value; }
// A reference into battleCondition: copy the text before calling anything that clears that
// container, such as forgetGame or clear4Game. IsInBattle rests on it not being empty.
const std::string& Synchronizer2::GameId() const { return containers_->battleCondition.HostStatus().gameId; }
bool Synchronizer2::IsOutsidePeriod() const { return containers_->battleCondition.HostStatus().isOutside; }
void Synchronizer2::forgetGame() {
    // Without a game id the container is left as it is, so a condition only just requested isn't
    // wiped.
    if (IsInBattle()) containers_->battleCondition.clear();
}
bool Synchronizer2::isJoinBattle(const std::string& user) const {
    return containers_->battleCondition.isJoinBattle(user);
}

// --- before the battle

PlayerSettingContainer2* Synchronizer2::PlayerSetting() const { return &containers_->playerSetting; }
// The setting itself goes out through emitTCP, at the TCP send time; emit writes only the
// confirmation.
void Synchronizer2::requestUpdatePlayerSetting() { containers_->playerSetting.requestUpdate(); }
void Synchronizer2::setRecieveCallbackPlayerSetting(Callback callback) {
    containers_->playerSetting.setRecieveCallback(std::move(callback));
}
const std::array<std::shared_ptr<UserData::Unit>, 4>& Synchronizer2::RoomPlayerSettings() const {
    return containers_->playerSetting.RoomPlayerSettings();
}
const std::array<std::shared_ptr<UserData::User>, 4>& Synchronizer2::UserInfos() const {
    return containers_->playerSetting.UserInfos();
}
// Index 0 is the player in slot 1. Beyond 0 to 3, or where no user has come yet, there is no
// value, which differs from an empty name.
std::optional<std::string> Synchronizer2::getPlayerName(int index) const {
    if (index < 0 || index > 3 || !UserInfos()[size_t(index)]) return {};
    return UserInfos()[size_t(index)]->Name();
}

// The result is true in any case and tells nothing, unlike that of requestUpdateRoomSetting, which
// comes from the container.
bool Synchronizer2::initRoomSetting(int questType, const std::string& sectionId) {
    containers_->roomSetting.setup(questType, sectionId);
    return true;
}
bool Synchronizer2::requestUpdateRoomSetting(int questType, const std::string& sectionId,
                                             std::function<void(const RoomSettingHostPacket&)> callback) {
    return containers_->roomSetting.requestUpdateRoomSetting(questType, sectionId, std::move(callback));
}
bool Synchronizer2::IsRecieveRoomSetting() const { return containers_->roomSetting.IsUpdateRecieveHost(); }
void Synchronizer2::IsRecieveRoomSetting(bool value) { containers_->roomSetting.IsUpdateRecieveHost(value); }
const RoomSettingHostPacket& Synchronizer2::RecieveRoomSetting() const {
    return containers_->roomSetting.RecieveRoomSetting();
}
bool Synchronizer2::requestUpdateRoomInfo(Callback callback) {
    return containers_->updateInfo.requestUpdate(std::move(callback));
}
bool Synchronizer2::registRecieveRoomInfoCallback(Callback callback) {
    return containers_->updateInfo.registRecieveCallback(std::move(callback));
}

RoomChatContainer& Synchronizer2::Chat() { return containers_->roomChat; }
// Goes out when emit hands the container the socket, and comes in through the subscriptions made
// in setup, so chat passes neither the queue nor dispatch.
bool Synchronizer2::requestMessageChat(const std::string& message) {
    return containers_->roomChat.requestMessageChat(message);
}
bool Synchronizer2::requestStampChat(uint32_t stamp) { return containers_->roomChat.requestStampChat(stamp); }
void Synchronizer2::clearChatLog() { containers_->roomChat.clear(); }

// --- the battle

ObjId Synchronizer2::registerSceneObject(const ObjId& uid, engine::Object* object) {
    // Makes an empty entry if the id is new.
    engine::Ref<engine::Object>& place = containers_->sceneObjectLookup[uid.Id()];
    // The first object keeps its id: a second one is ignored while the first is there, though the
    // caller gets the same uid back. Only an empty reference is filled anew.
    if (!place) place = object;
    return uid;
}
void Synchronizer2::unregisterSceneObject(const ObjId& uid, int arg) {
    // An unknown id does nothing, so a second call sends no second delete command. The entry goes
    // at once, while the command still waits for emit; until the id is registered again,
    // findSceneObject gives null for it.
    if (!containers_->sceneObjectLookup.contains(uid.Id())) return;
    deleteSceneObject(uid, arg);
    forgetSceneObject(uid);
}
engine::Object* Synchronizer2::findSceneObject(const ObjId& uid) const {
    // find and not the index operator, which would leave an empty entry for each id asked about.
    const auto found = containers_->sceneObjectLookup.find(uid.Id());
    return found == containers_->sceneObjectLookup.end() ? nullptr : found->second.get();
}
// On this device alone: no command goes out, as one does from unregisterSceneObject.
void Synchronizer2::forgetSceneObject(const ObjId& uid) { containers_->sceneObjectLookup.erase(uid.Id()); }

bool Synchronizer2::addSceneObject(const ObjId& uid, const std::string& unitCode, engine::Vector3 position,
                                   engine::Quaternion rotation) {
    // Only asks. The request waits for emit and comes back to the same container as an 'a', here
    // as on the other devices. So true doesn't mean that the object is there already.
    containers_->addObject.requestAddObject({uid, unitCode, position, rotation});
    return true;
}
bool Synchronizer2::deleteSceneObject(const ObjId& uid, int arg) {
    // Leaves the lookup alone; dropping the entry is up to forgetSceneObject.
    containers_->deleteObject.requestDeleteObject({uid, arg});
    return true;
}
void Synchronizer2::updateTransformSceneObject(TransformSceneObjectPacket packet) {
    containers_->transObject.updateTransformObject(std::move(packet));
}
void Synchronizer2::requestUnitStatus(const ObjId& uid, float timer, std::array<int32_t, 4> arg) {
    containers_->unitStatus.requestUpdateUnitStatus({uid, timer, arg});
}
// A refused shot isn't written into the buffer, so it doesn't come back to this player either:
// after false its effect can't be counted on.
bool Synchronizer2::requestShotCommand(const ShotCommandPacket& packet) {
    return containers_->shotCommand.requestShotCommand(packet);
}
bool Synchronizer2::requestSkillCommand(const SkillCommandPacket& packet) {
    return containers_->skillCommand.requestSkillCommand(packet);
}
bool Synchronizer2::requestBadStatus(const PlayerBadStatusPacket& packet) {
    return containers_->badStatus.requestBadStatus(packet);
}
bool Synchronizer2::requestEnemyBadStatus(const EnemyBadStatusPacket& packet) {
    return containers_->enemyBadStatus.requestBadStatus(packet);
}
bool Synchronizer2::addPacketList(const std::vector<DecoyCommandPacket>& decoys) {
    containers_->decoyCommand.addPacketList(decoys);
    return true;
}
void Synchronizer2::requestBossStatus(BossStatusPacket packet) {
    containers_->bossStatus.requestUpdateBossStatus(std::move(packet));
}
bool Synchronizer2::isSyncStarted(const ObjId& bossId) const { return containers_->bossStatus.isSyncStarted(bossId); }
// Lets the host ask before she gathers the packets; for a guest the answer is false at any time.
bool Synchronizer2::isSendEnemyStatus() const { return IsGameHost() && containers_->enemyStatus.isSendTime(); }
bool Synchronizer2::requestAddEnemyStatus(const EnemyStatusPacket& packet) {
    // Guests are turned away here, and emit tests for the host again, so that a status still
    // waiting isn't written by somebody who is no longer host.
    if (!IsGameHost()) return false;
    containers_->enemyStatus.requestAddEnemyStatus(packet);
    return true;
}
// Without the host test of the enemy status: guests report damage too, and emit writes it whoever
// is host.
void Synchronizer2::addEnemyDamage(const EnemyDamagePacket& packet) { containers_->enemyDamage.addDamage(packet); }

AreaStatusContainer* Synchronizer2::AreaStatus() const { return &containers_->areaStatus; }
void Synchronizer2::setBattleScoreTime(float time) {
    // A guest's call changes nothing.
    if (IsGameHost()) containers_->areaStatus.MyStatus().scoreTime = time;
}
float Synchronizer2::getBattleScoreTime() const {
    // The host reads back what she has set, with no way through the buffer; a guest reads the
    // common status. A lone player without a fixed list counts as host here.
    return (IsGameHost() ? containers_->areaStatus.MyStatus() : containers_->areaStatus.CommonStatus()).scoreTime;
}
void Synchronizer2::initMyResult() { containers_->result.initMyResult(); }
// Needs to be set only once: while IsEnableMyResult holds, markForSending marks it again on each
// send tick.
void Synchronizer2::setMyResult(const BattleResultPacketClient& result) { containers_->result.setMyResult(result); }
const BattleResultPacketClient* Synchronizer2::getResult(int slot) const {
    // The slot becomes an id first, by the fixed list if there is one, because results are kept by
    // player. Slots beyond 1 to 4 give null without a lookup.
    return slot >= 1 && slot <= 4 ? containers_->result.getResultPacketClient(Slot2Id(slot)) : nullptr;
}
