#pragma once
#include "battle/sync/SkillCommandPacket.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "net/realtime/WebSocketServer.h"
#include <functional>
#include <memory>
#include <optional>

class ObjId;
class RecieveCounter;
enum class EnemyDestroyMode : int;
enum class SyncStatus : int;
namespace UserData {
class Unit;
class User;
}
namespace Common::Network {
class AreaStatusContainer;
class PlayerSettingContainer2;
class RoomChatContainer;
class RoomMemberInfo;
struct BattleResultPacketClient;
struct BossStatusPacket;
struct DecoyCommandPacket;
struct EnemyBadStatusPacket;
struct EnemyDamagePacket;
struct EnemyStatusPacket;
struct NetCommand;
struct PlayerBadStatusPacket;
struct RoomSettingHostPacket;
struct ShotCommandPacket;
struct SyncStatusPacket;
struct TransformSceneObjectPacket;
}

// What the players of a battle tell each other. Each kind of command waits in a container of its own; once a frame all
// of it goes into one buffer, to the others and back to this player herself. So a battle without a room takes the same
// way, and its commands come back within the frame.
class Synchronizer2 : public engine::Component {
public:
    using Member = WebSocketServer::Member;
    using Callback = std::function<void()>;
    static constexpr int SYNC_HASH_CODE = 1192;
    static constexpr float FREEZE_LIMIT = 20; // seconds without a sound from the host

    static Synchronizer2* Instance() { return instance_g; } // there is one in every battle
    static int BattlePlayerSlotNum();                       // the player's own, from 1; 1 without a room
    static inline bool isCheckFreeze_g = true;

    void setup();                        // for a battle without a room
    void setup(WebSocketServer* server); // for one with others
    void reset();
    void clear();
    void clear4Game();
    void clear4AreaBattle(); // before each area
    void clearBattleMember();
    void fixBattleMember(); // from now on it's those who are there
    bool IsSetup() const { return isSetup_; }

    // --- the room

    bool IsOnlineMode() const { return isOnlineMode_; }
    bool IsConnected() const { return server_ && server_->IsConnected(); }
    bool IsInRoom() const { return server_ && server_->IsInRoom(); }
    bool IsEnableUDP() const { return !server_ || server_->IsEnableUDP(); }
    int64_t LobbyId() const { return server_ ? server_->LobbyId() : 0; }
    std::string RoomId() const { return server_ ? server_->RoomId() : ""; }
    bool IsRoomBroken() const { return isRoomBroken_; } // its host has left
    bool IsDisconnectError() const { return isDisconnectError_; }
    bool IsAppTimeoutError() const { return isAppTimeoutError_; } // the host says nothing any more

    const std::string& UserName() const; // the player's own id, as a text
    int64_t UserNameId() const;
    const std::vector<Member>* MemberList() const { return server_ ? &server_->MemberList() : nullptr; }
    bool IsFixedMember() const;
    int Id2Slot(const std::string& id) const; // -1: nobody's
    std::string Slot2Id(int slot) const;      // "": nobody sits there
    bool isExistRoomMember(int slot) const;
    bool isExistRoomMember(const std::string& id) const;
    uint32_t calcExistMemberFlag() const { return server_ ? server_->calcExistMemberFlag() : 0; }
    bool IsExistRoomMemberFlag(uint32_t flag, int slot) const {
        return !server_ || server_->IsExistRoomMemberFlag(flag, slot);
    }
    bool isGameHost(const std::string& user) const;
    bool IsGameHost() const;
    bool IsEnableHost() const { return !server_ || server_->isExistRoomMember(1); } // somebody sits in the host's slot
    int getFreezeSec(const std::string& user) const;
    int getNetworkStability(const std::string& user) const; // 0 nothing comes … 3 all does
    int getNetworkStability(int slot) const;
    Common::Network::RoomMemberInfo& MemeberInfo();
    RecieveCounter& Counter();

    // --- waiting for each other

    void requestSyncMainStatus(int status);
    void requestSyncMainStatus(SyncStatus status) { requestSyncMainStatus(static_cast<int>(status)); }
    void requestSyncChatStatus(int status);
    void clearSyncMainStatusCallback();
    bool setSyncMainStatusCallback(int status, std::function<void(bool)> callback); // false: somebody waits already
    // Until all begin the battle, whatever is asked for. False: another such wait goes on, or the room has ended.
    engine::Routine autoWaitSameAllStatus(int status, std::function<void(bool)> callback);
    const Common::Network::SyncStatusPacket* getMainStatus(const std::string& user) const; // null: none has come
    const Common::Network::SyncStatusPacket* getMainStatus(int slot) const;
    int RequestMainStatus() const; // the player's own, which the others may not have heard yet
    int DecideMainStatus() const;
    bool isPlayingBattle(const std::string& user) const;
    bool isPlayingBattleHost() const { return isPlayingBattle(Slot2Id(1)); }
    const std::vector<int64_t>& StockMemberList() const; // who entered for the battle

    void requestSyncMainProgress(int progress);
    void requestSyncMainProgress(SyncStatus progress) { requestSyncMainProgress(static_cast<int>(progress)); }
    // Called once when all have come that far. A newer wait takes the place of an older one.
    void waitSameAllProgress(int progress, Callback callback);
    void waitSameAllProgress(SyncStatus progress, Callback callback) {
        waitSameAllProgress(static_cast<int>(progress), std::move(callback));
    }
    engine::Routine autoWaitSameAllProgress(int progress, Callback callback);
    engine::Routine autoWaitSameAllProgress(SyncStatus progress, Callback callback) {
        return autoWaitSameAllProgress(static_cast<int>(progress), std::move(callback));
    }
    bool IsSameProgress(int slot) const; // is where this player waits
    bool IsWaitingSync() const;
    std::vector<std::string> AwaitedMembers() const; // those without whom the host can't go on

    // What the host has learned from the server about the battle.
    void requestUpdateGameProgress(const std::string& gameId, bool isOutsidePeriod,
                                   const std::vector<int64_t>& members);
    bool IsSameHostProgress() const; // everybody has it
    bool IsRecieveCondition() const;
    void IsRecieveCondition(bool value);
    const std::string& GameId() const;
    bool IsOutsidePeriod() const;
    void forgetGame(); // it is over
    bool isJoinBattle(const std::string& user) const;
    bool IsInBattle() const { return !GameId().empty(); }

    // --- before the battle

    Common::Network::PlayerSettingContainer2* PlayerSetting() const;
    void requestUpdatePlayerSetting();
    void setRecieveCallbackPlayerSetting(Callback callback);
    const std::array<std::shared_ptr<UserData::Unit>, 4>& RoomPlayerSettings() const; // by slot, from 0
    const std::array<std::shared_ptr<UserData::User>, 4>& UserInfos() const;
    std::optional<std::string> getPlayerName(int index) const;

    bool initRoomSetting(int questType, const std::string& sectionId);
    bool requestUpdateRoomSetting(int questType, const std::string& sectionId,
                                  std::function<void(const Common::Network::RoomSettingHostPacket&)> callback);
    bool IsRecieveRoomSetting() const;
    void IsRecieveRoomSetting(bool value);
    const Common::Network::RoomSettingHostPacket& RecieveRoomSetting() const;
    bool requestUpdateRoomInfo(Callback callback);
    bool registRecieveRoomInfoCallback(Callback callback);

    Common::Network::RoomChatContainer& Chat(); // its logs
    bool requestMessageChat(const std::string& message);
    bool requestStampChat(uint32_t stamp);
    void clearChatLog();

    // --- the battle

    ObjId registerSceneObject(const ObjId& uid, engine::Object* object); // which commands find by that id
    void unregisterSceneObject(const ObjId& uid, int arg);
    engine::Object* findSceneObject(const ObjId& uid) const;
    void forgetSceneObject(const ObjId& uid);
    bool addSceneObject(const ObjId& uid, const std::string& unitCode, engine::Vector3 position,
                        engine::Quaternion rotation);
    bool deleteSceneObject(const ObjId& uid, int arg);
    bool deleteSceneObject(const ObjId& uid, EnemyDestroyMode mode) {
        return deleteSceneObject(uid, static_cast<int>(mode));
    }
    void updateTransformSceneObject(Common::Network::TransformSceneObjectPacket packet);
    void requestUnitStatus(const ObjId& uid, float timer, std::array<int32_t, 4> arg);
    // False where too many wait already.
    bool requestShotCommand(const Common::Network::ShotCommandPacket& packet);
    bool requestSkillCommand(const Common::Network::SkillCommandPacket& packet);
    bool requestBadStatus(const Common::Network::PlayerBadStatusPacket& packet);
    bool requestEnemyBadStatus(const Common::Network::EnemyBadStatusPacket& packet);
    bool addPacketList(const std::vector<Common::Network::DecoyCommandPacket>& decoys);
    void requestBossStatus(Common::Network::BossStatusPacket packet);
    bool isSyncStarted(const ObjId& bossId) const; // everybody has seen it
    bool isSendEnemyStatus() const;
    bool requestAddEnemyStatus(const Common::Network::EnemyStatusPacket& packet);
    void addEnemyDamage(const Common::Network::EnemyDamagePacket& packet);

    Common::Network::AreaStatusContainer* AreaStatus() const;
    void setBattleScoreTime(float time); // the host's alone
    float getBattleScoreTime() const;
    void initMyResult();
    void setMyResult(const Common::Network::BattleResultPacketClient& result);
    const Common::Network::BattleResultPacketClient* getResult(int slot) const; // slot from 1; null: none has come

    // --- what comes

    void onReceive(const std::string& sender, base::Bytes message);
    void processCachedCommands(int maxCommand);
    // Who may say what: nobody speaks for the host, or for another player's character.
    bool isOwn(const Common::Network::NetCommand& command) const;
    bool isHostsWord(const Common::Network::NetCommand& command) const;
    bool speaksFor(const Common::Network::NetCommand& command, const ObjId& uid) const;
    float believedDamage(const Common::Network::NetCommand& command, float damage); // what a guest says she has hit

    void callbackAddMember(const std::string& member);
    void callbackRemoveMember(const std::string& member);
    void callbackLeaveRoom() {}
    void callbackRoomBroken() { isRoomBroken_ = true; }
    void callbackSocketClose() {}
    void callbackDisconnect();

    Synchronizer2();
    ~Synchronizer2() override;
    void created() override;
    void eachLateUpdate() override;
    void destroyed() override;

private:
    struct Containers;
    using ByteArray = std::shared_ptr<base::Bytes>;

    void begin(WebSocketServer* server);
    void adjustSendRate();
    void markForSending();
    int calcBufferSize() const;
    ByteArray allocBuffer(int size);
    void emit();
    void emitTCP();
    void receive(const std::string& sender, const ByteArray& message);
    void checkFreeze();

    static inline engine::Ref<Synchronizer2> instance_g;
    std::unique_ptr<Containers> containers_;
    engine::Ref<WebSocketServer> server_;
    engine::Composite chats_;
    ByteArray singleModeTempSendBuffer_; // for buffers that never leave the device
    bool isSetup_ = false, isReady_ = false, isOnlineMode_ = false, isSendTick_ = false;
    bool isRoomBroken_ = false, isDisconnectError_ = false, isAppTimeoutError_ = false, isFreeze_ = false;
};
