#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"
#include "net/realtime/SkillCommandPacket.h"
#include "net/realtime/WebSocketServer.h"
#include <functional>
#include <optional>

class ObjId;
enum class EnemyDestroyMode : int;
enum class SyncStatus : int;
namespace Common::Network {
class AreaStatusContainer;
class PlayerSettingContainer2;
struct BattleResultPacketClient;
struct DecoyCommandPacket;
struct EnemyBadStatusPacket;

}

// What the players of a battle tell each other. A battle without a room runs through it too: its player is the host,
// and what he sends comes back to him alone.
class Synchronizer2 : public engine::Component {
public:
    using Member = WebSocketServer::Member;
    using Callback = std::function<void()>;

    static Synchronizer2* Instance() { return instance_g.get(); } // there is one in every battle
    static int BattlePlayerSlotNum();                             // the player's own, from 1; 1 without a room

    void setup(); // for a battle without a room
    void reset();
    void clear4AreaBattle(); // before each area
    void clearBattleMember();

    // --- the room

    bool IsOnlineMode() const { return false; }
    bool IsInRoom() const { return false; }
    bool IsGameHost() const { return true; }
    bool IsEnableHost() const { return true; } // somebody sits in the host's slot
    bool IsRoomBroken() const { return false; }
    bool IsDisconnectError() const { return false; }
    bool IsAppTimeoutError() const { return false; }
    const std::vector<Member>* MemberList() const { return nullptr; } // null without a room
    bool isExistRoomMember(int slot) const { return slot == 1; }
    int64_t Slot2Id(int /*slot*/) const { return 0; }         // 0: nobody sits there
    int getNetworkStability(int /*slot*/) const { return 0; } // 0 nothing comes … 3 all does
    bool IsSameProgress(int /*slot*/) const { return true; }  // is as far in the battle as this player
    const std::vector<int64_t>& StockMemberList() const { return stockMemberList_; } // who entered for the battle
    int64_t LobbyId() const { return 0; }
    int64_t UserNameId() const { return 0; } // the player's own; 0 without a room
    std::optional<std::string> getPlayerName(int index) const;
    Common::Network::PlayerSettingContainer2* PlayerSetting() const { return playerSetting_.get(); }

    // --- waiting for each other

    void requestSyncMainStatus(SyncStatus status);
    void clearSyncMainStatusCallback() {}
    void requestSyncMainProgress(SyncStatus progress);
    // Called once when all have come that far. A newer wait takes the place of an older one.
    void waitSameAllProgress(int progress, Callback callback);
    void waitSameAllProgress(SyncStatus progress, Callback callback) {
        waitSameAllProgress(static_cast<int>(progress), std::move(callback));
    }
    engine::Routine autoWaitSameAllProgress(SyncStatus progress, Callback callback);

    // What the host has learned from the server about the battle.
    void requestUpdateGameProgress(const std::string& gameId, bool isOutsidePeriod,
                                   const std::vector<int64_t>& members);
    bool IsSameHostProgress() const { return true; }
    bool IsRecieveCondition() const { return isRecieveCondition_; }
    void IsRecieveCondition(bool value) { isRecieveCondition_ = value; }
    const std::string& GameId() const { return gameId_; }
    bool IsOutsidePeriod() const { return isOutsidePeriod_; }
    void fixBattleMember() {}

    // --- the battle

    Common::Network::AreaStatusContainer* AreaStatus() const { return areaStatus_.get(); }
    bool requestSkillCommand(const Common::Network::SkillCommandPacket& packet);
    bool requestEnemyBadStatus(const Common::Network::EnemyBadStatusPacket& packet);
    bool addPacketList(const std::vector<Common::Network::DecoyCommandPacket>& decoys);
    bool deleteSceneObject(const ObjId& id, EnemyDestroyMode mode);
    bool isSyncStarted(const ObjId& bossId) const;

    void initMyResult();
    void setMyResult(const Common::Network::BattleResultPacketClient& result);
    const Common::Network::BattleResultPacketClient* getResult(int slot) const; // slot from 1; null: none has come

    Synchronizer2();
    ~Synchronizer2() override;
    void created() override;
    void eachLateUpdate() override;

private:
    static inline engine::Ref<Synchronizer2> instance_g;
    std::vector<int64_t> stockMemberList_;
    std::string gameId_;
    bool isRecieveCondition_ = false, isOutsidePeriod_ = false;
    std::unique_ptr<Common::Network::AreaStatusContainer> areaStatus_;
    std::unique_ptr<Common::Network::PlayerSettingContainer2> playerSetting_;
    std::vector<Common::Network::SkillCommandPacket> skillCommands_; // of this frame
    Callback waiting_;
    int framesToWait_ = 0;
};
