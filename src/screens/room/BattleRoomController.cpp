/*
 * Keeps the state of one battle room and drives its connection through two shared singletons,
 * Synchronizer2 for what the members tell each other and WebSocketServer for the connection
 * itself. setup() comes first, since it stores the room, the slot and the error callback that
 * joinRoom() relies on; update() then runs the RTC manager. Once the callback for Ready reports
 * agreement, isEnded_ blocks further changes of the main status until the next setup(). reset()
 * drops the connection but keeps the room's own data, so a later setup() without a lobby can go
 * back to it.
 */
#include "screens/room/BattleRoomController.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Diagnostics.h"
#include "net/realtime/WebSocketServer.h"
#include "net/realtime/rtc/Manager.h"
#include "net/webapi/records/CommonPlayer.h"

namespace Pages::Frame::BattleRoom {

using Diagnostics::Error;

// Constructor and destructor are defined here because the header only declares RTC::Manager, and
// unique_ptr needs the complete type to delete it.
BattleRoomController::BattleRoomController() = default;
BattleRoomController::~BattleRoomController() = default;

void BattleRoomController::setup(const QuestType* questType, base::Hash sectionId, const Lobby* lobby,
                                 std::function<void()> onConnectError) {
    isError_ = false;
    Synchronizer2* players = Synchronizer2::Instance();
    WebSocketServer* server = WebSocketServer::Instance();
    if (!players || !server) return Error::warn("Synchronizer2 is not found. fixme");
    // A manager from an earlier setup() is kept; after reset() there is none, and a new one is
    // made with a fresh state.
    if (!manager_) {
        const auto state = std::make_shared<RTC::StateAutomaton>();
        state->setup(WebSocketServer::ROOM_MEMBER_CAPACITY);
        manager_ = std::make_unique<RTC::Manager>(state);
    }
    server->setup();
    if (!players->IsSetup() || !players->IsOnlineMode()) players->setup(server);

    // This must come before the request below, which does nothing while isEnded_ is set.
    isEnded_ = false;
    requestSyncMainStatus(SyncStatus::NotReady);
    players->clearSyncMainStatusCallback();
    players->setSyncMainStatusCallback(int(SyncStatus::Ready), [this](bool isAgreed) {
        if (isAgreed) isEnded_ = true; // else the room has gone
    });
    questType_ = questType;
    sectionId_ = sectionId;
    // Without a lobby the id, room, slot, comment and expiry keep their old values, while quest,
    // section and callback are replaced in either case.
    if (lobby) {
        lobby_ = lobby->LobbyId();
        room_ = lobby->RoomId().value_or("");
        comment_ = lobby->Comment().value_or("");
        expireAt_ = lobby->SectionExpireAt();
        clientId_ = int(lobby->SlotNumber());
    }
    onConnectError_ = std::move(onConnectError);
}

void BattleRoomController::fail() {
    // The first failure sets the flag and later ones return here, until setup() clears it.
    if (std::exchange(isError_, true)) return;
    // The callback is copied and told one frame later, outside the call that failed. It takes the
    // place of the join in joining_, so reset() can still cancel it.
    joining_ = engine::oneFrame().subscribe([tell = onConnectError_](const engine::Unit&) {
        if (tell) tell();
    });
}

void BattleRoomController::joinRoom(std::function<void()> onComplete) {
    WebSocketServer* server = WebSocketServer::Instance();
    // Slots count from 1. A controller that never got a lobby has slot 0 and an empty room, and
    // ends here.
    if (room_.empty() || clientId_ < ROOM_CREATE_CLIENT_ID || !server) {
        Error::warn("there is no room to enter: " + std::to_string(clientId_));
        return fail();
    }
    joining_ =
        server->connect()
            .first()
            .flatMap([this, server](const engine::Unit&) {
                // Slot 1 creates the room under the id it was given; slot 2, for example, joins
                // that same id and names its slot.
                return IsRoomHost() ? server->createRoom(lobby_, room_) : server->joinRoom(lobby_, room_, clientId_);
            })
            .subscribe([onComplete](const engine::Unit&) { onComplete(); }, [this](std::exception_ptr) { fail(); });
}

engine::Stream<engine::Unit> BattleRoomController::leaveRoom() {
    // The callback captures this and could still set isEnded_, so it goes first, even when the
    // player stays in the room because she is ready.
    if (auto* players = Synchronizer2::Instance()) players->clearSyncMainStatusCallback();
    if (IsReady() || !WebSocketServer::Instance()) return engine::Stream<engine::Unit>::value({});
    return WebSocketServer::Instance()->leaveRoom();
}

void BattleRoomController::getRoomMembers() {
    if (auto* server = WebSocketServer::Instance())
        server->getRoomMembers(room_).subscribe({}, [](std::exception_ptr) {});
    if (auto* players = Synchronizer2::Instance()) players->requestUpdatePlayerSetting();
}

void BattleRoomController::disconnect() {
    if (auto* server = WebSocketServer::Instance())
        server->disconnect().subscribe([this](const engine::Unit&) { reset(); }, [](std::exception_ptr) {});
}

void BattleRoomController::update() {
    if (manager_) manager_->update();
}

// The subscription goes first, so that no late join can call back while the rest is taken down.
// Room, quest, settings and isEnded_ are left as they are.
void BattleRoomController::reset() {
    joining_ = nullptr;
    if (auto* players = Synchronizer2::Instance()) players->reset();
    if (manager_) manager_->Dispose();
    manager_.reset();
    onConnectError_ = nullptr;
    if (auto* server = WebSocketServer::Instance()) server->release();
}

// --- what the others hear

static Synchronizer2* playersInRoom() {
    Synchronizer2* players = Synchronizer2::Instance();
    return players && players->IsInRoom() ? players : nullptr;
}

void BattleRoomController::requestSyncMainStatus(SyncStatus status) {
    if (isEnded_) return; // the battle begins: "not ready" would take its game from all
    if (auto* players = playersInRoom()) players->requestSyncMainStatus(int(status));
}
void BattleRoomController::requestSyncChatStatus(ChatStatus status) {
    if (auto* players = playersInRoom()) players->requestSyncChatStatus(int(status));
}

// Reads the player's own entry among the members' statuses. Outside a room, or without an entry,
// she counts as not ready.
bool BattleRoomController::IsReady() const {
    const Synchronizer2* players = playersInRoom();
    const auto* own = players ? players->getMainStatus(players->UserName()) : nullptr;
    return own && own->mainStatus == int(SyncStatus::Ready);
}

void BattleRoomController::synchronize() {
    requestSyncMainStatus(IsReady() ? SyncStatus::NotReady : SyncStatus::Ready);
}

bool BattleRoomController::withdraw() {
    const Synchronizer2* players = playersInRoom();
    // Looks at the status she has requested, not at the entry that IsReady() reads.
    if (isEnded_ || !players || players->RequestMainStatus() != int(SyncStatus::Ready)) return false;
    requestSyncMainStatus(SyncStatus::NotReady);
    return true;
}

void BattleRoomController::changeQuest(const QuestType* questType, base::Hash sectionId) {
    questType_ = questType;
    sectionId_ = sectionId;
}

}
