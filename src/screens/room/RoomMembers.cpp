// What the room's page does with its members, and what only its host can change.
#include "app/Configs.h"
#include "app/Game.h"
#include "battle/sync/RoomNotices.h"
#include "battle/sync/Synchronizer2.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/records/User.h"
#include "screens/party/PartyEditFullWindow.h"
#include "screens/room/FollowDetailWindow.h"
#include "screens/room/InviteWin.h"
#include "screens/room/RoomChat.h"
#include "screens/room/RoomMainPage.h"
#include "screens/room/SelectLvWin.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/Toast.h"
#include "user/User.h"

namespace Pages::Frame::BattleRoom {

using base::Value;
using Common::connecting;
using engine::Ref;
using namespace WebApi::Decoder::Api::Matching;

// --- the list

void MainPage::updateMemberListHolder() {
    const auto* room = WebSocketServer::Instance();
    const Synchronizer2& players = *Synchronizer2::Instance();
    // Nothing is redrawn after a disconnect or outside a room, so the last rows stay as they are.
    if (!room || !room->IsInRoom() || isDisconnected_) return;
    std::vector<int> slots;
    for (const auto& member : room->MemberList()) slots.push_back(member.Slot);
    // Rows are numbered by their place among the sorted slots, not by the slot itself: members in
    // slots 1, 3 and 4 appear as numbers 1, 2 and 3. When the one in slot 3 goes, slot 4 becomes
    // number 2.
    std::ranges::sort(slots);
    list_->removeAll();
    for (size_t i = 0; i < slots.size(); i++) {
        const int slot = slots[i], number = int(i) + 1;
        // Slots count from 1 while the synchronizer's arrays count from 0. The range is tested
        // before the subtraction, since slot 0 would wrap to a huge size_t index. A bad slot
        // counts as an error of the connection and ends the refresh halfway.
        if (slot < 1 || slot > WebSocketServer::ROOM_MEMBER_CAPACITY) return onDisconnect(DisconnectType::Error, true);
        const auto& user = players.UserInfos()[size_t(slot) - 1];
        // A member can be in the room before her user data has arrived. Until then she gets a
        // connecting row, which the watch in resetRoomMember replaces later.
        const bool isKnown = user && user->UserId() != 0;
        list_->push(isKnown ? PlayerList::ElemInfo::user(number, room->Slot2Id(slot), slot, *user,
                                                         players.RoomPlayerSettings()[size_t(slot) - 1])
                            : PlayerList::ElemInfo::connect(number, slot));
    }
    chat_->resetViewPos(slots);
    // A guest doesn't count as alone, however few slots she sees, because a lone start belongs to
    // the host.
    const bool isAlone = ctrl().IsRoomHost() && slots.size() < 2;
    submitBtn_->setAlone(isAlone);
    // The exchange stores the new value and yields the old one, so askAgain runs just on the
    // change from company to alone. As isAlone_ starts out true, a host who opens an empty room
    // isn't asked.
    if (!std::exchange(isAlone_, isAlone) && isAlone) askAgain();
    if (ctrl().IsRoomHost() && slots.size() < size_t(WebSocketServer::ROOM_MEMBER_CAPACITY))
        list_->push(PlayerList::ElemInfo::invite());
    list_->resetViewPos(0);
    // Comes last because it may leave the room. Before the join has finished a missing host means
    // nothing yet, so isJoined_ is tested first.
    if (isJoined_ && !isOwnerThere()) leaveRoom();
}

// At once, and again when all have told who they are.
void MainPage::resetRoomMember() {
    updateMemberListHolder();
    // Waits for the units, which are also what the rows draw their gear from. The range test
    // stands before the index, so a slot out of range keeps the watch waiting and isn't used to
    // read the array. A member list that is empty satisfies all_of at once.
    memberWatch_ = engine::untilTrue([] {
                       const auto* room = WebSocketServer::Instance();
                       const auto* players = Synchronizer2::Instance();
                       return room && players && std::ranges::all_of(room->MemberList(), [&](const auto& member) {
                                  return member.Slot >= 1 && member.Slot <= WebSocketServer::ROOM_MEMBER_CAPACITY &&
                                         players->RoomPlayerSettings()[size_t(member.Slot) - 1];
                              });
                   })
                       .bindTo(*this)
                       .subscribe([this](const engine::Unit&) { updateMemberListHolder(); });
}

bool MainPage::isOwnerThere() const {
    // The host is recognised by her fixed client id, not by a flag on the member. Takes the
    // connection to exist, which updateMemberListHolder has tested before it asks.
    return WebSocketServer::Instance()->isExistRoomMember(BattleRoomController::ROOM_CREATE_CLIENT_ID);
}

// --- taps on members

std::function<void()> MainPage::announcing(SyncStatus status) {
    // The status goes out during this call, not when the returned function runs. Callers that pass
    // announcing(...) as an argument thus tell the room before their window opens, and must hand
    // the result to whatever closes it.
    ctrl().requestSyncMainStatus(status);
    return whileAlive(*this, [this] {
        // The window may close after the player has left, and then there is no room to tell.
        if (isJoined_) ctrl().requestSyncMainStatus(SyncStatus::NotReady);
    });
}

void MainPage::changeChara() {
    Common::FullscreenWindow::PartyEditFullWindow::show(
        Game::TexManager(), UserData::PlayerParty::Mode::Normal, 0, false,
        [self = Ref<MainPage>(this), over = announcing(SyncStatus::CharaChange)] {
            // The busy status is taken back first, so that the check for readiness below doesn't
            // run while the others still see her changing.
            over();
            if (!self || !self->isJoined_) return;
            self->evaluateBattleReady();
            ctrl().getRoomMembers(); // and the room hears of the party
        });
}

void MainPage::userSelect(const Members::Info& info) {
    using Type = PlayerList::ElemInfo::Type;
    if (info->type == Type::Invite)
        InviteWin::Body::show(Game::TexManager(), ctrl().LobbyId(),
                              whileAlive(*this, [this](const std::vector<int64_t>& userIds) { invite(userIds); }),
                              announcing(SyncStatus::UserInvite));
    // An invite row has been handled above and stops here, as does a connecting row, which has no
    // user id to ask for.
    if (info->type != Type::User) return;
    // Announced before the request, so the others see it during the wait for the server too.
    const auto over = announcing(SyncStatus::UserDetail);
    WebApi::Caller::api_user_get_other_user({{"target_user_id", info->userId}})
        .bindTo(*this)
        .subscribe(connecting([over](const WebApi::Decoder::Api::User::GetOtherUser& answer) {
            using namespace Common::FollowWin;
            const auto user = answer.Result().OtherUser();
            // No window opens here, so no onClose will take the status back and it is done by
            // hand.
            if (!user) return over(); // the server doesn't know her any more
            FollowDetailWindow::create(Game::TexManager(), FramePageController::WindowRoot(),
                                       std::make_shared<ElemInfo>(user), {.onClose = over});
        }));
}

void MainPage::invite(const std::vector<int64_t>& userIds) {
    // The invite window can stay open while the page leaves the room, so membership is tested now
    // and again when the answer comes.
    if (!isJoined_) return Common::Toast::tell("TOAST_MSG_MULTI_INVITE_SEND_ERROR");
    const std::vector<Value> ids(userIds.begin(), userIds.end());
    WebApi::Caller::api_matching_invite({{"lobby_id", ctrl().LobbyId()}, {"invitee_user_ids", ids}})
        .bindTo(*this)
        .subscribe(connecting([this](const Invite& answer) {
            if (!isJoined_) return;
            ctrl().requestSyncMainStatus(SyncStatus::NotReady);
            // One accepted invitation is enough for the good message: of three invited with one
            // success, the host still reads that it was sent.
            Common::Toast::tell(answer.Result().Successes().empty() ? "TOAST_MSG_MULTI_INVITE_SEND_ERROR"
                                                                    : "TOAST_MSG_MULTI_INVITE_SEND_SUCCESS");
        }));
}

// --- conditions and quest

void MainPage::changeCondition() {
    // Holds a Ref instead of a bare this, because the window may call back after the page is gone.
    const auto submit = [self = Ref<MainPage>(this)](const BattleRoomController::Setting& setting) {
        if (!self || !self->isJoined_) return;
        Value::Map request = setting.toRequest();
        request.set("lobby_id", ctrl().LobbyId());
        WebApi::Caller::api_matching_modify_lobby_condition(request).bindTo(*self).subscribe(
            connecting([=](const ModifyLobbyCondition& answer) {
                const auto status = answer.Result().Status();
                ctrl().requestSyncMainStatus(SyncStatus::NotReady);
                ctrl().setRoomSetting(setting); // a refused one, too: the host mends what she has typed
                if (RoomConfigWin::ConfigStatus::isSucress(status))
                    self->evaluateBattleReady();
                else
                    RoomConfigWin::ConfigStatus::openErrorWin(status);
                // Sent after a refusal as well as after a success, and after setRoomSetting, so
                // the controller already holds the new setting.
                Synchronizer2::Instance()->requestUpdateRoomInfo(nullptr);
                if (const auto lobby = answer.Result().Lobby()) self->refreshLobbyInfoUI(lobby.Comment().value_or(""));
            }));
    };
    RoomConfigWin::Body::create(false, submit, announcing(SyncStatus::RoomSetting), ctrl().RoomSetting());
}

void MainPage::changeQuest() {
    const auto chosen = whileAlive(*this, [this](const QuestType* questType, base::Hash sectionId) {
        if (isJoined_) sendQuest(questType, sectionId);
    });
    // The status is announced while the arguments are built, thus before the window shows.
    SelectLvWin::Body::show(Game::TexManager(), chosen, announcing(SyncStatus::QuestSelect));
}

// A new quest passes three stations: the server changes the lobby, the members are offered the
// quest, and then agreed brings the host's own page and controller up to date. If the server
// refuses, the members hear nothing and the page keeps the old quest.
void MainPage::sendQuest(const QuestType* questType, base::Hash sectionId) {
    // Server and members get the section as its text key, while the controller keeps the hash.
    const std::string section = questType->SecTbl()->getKeyFromHash(sectionId).value_or("");
    const auto agreed = whileAlive(*this, [=, this](const Common::Network::RoomSettingHostPacket&) {
        refreshStageUI(*questType, section);
        ctrl().changeQuest(questType, sectionId);
        refreshLobby(); // the quest's last day is another one
        evaluateBattleReady();
    });
    // The members confirm one quest before they hear of another.
    const auto offer = [=, type = questType->Index()] {
        // The result goes back to untilTrue, which repeats the offer until it is true. Type and
        // section are captured by value because this runs long after sendQuest has returned.
        return Synchronizer2::Instance()->requestUpdateRoomSetting(type, section, agreed);
    };
    WebApi::Caller::api_matching_modify_lobby_condition(
        {{"lobby_id", ctrl().LobbyId()}, {"quest_type", questType->Index()}, {"section_id", section}})
        .bindTo(*this)
        .subscribe(connecting([=, this](const ModifyLobbyCondition& answer) {
            // Stands before the test of the status, so a refused quest also ends the display of
            // choosing one.
            ctrl().requestSyncMainStatus(SyncStatus::NotReady);
            const auto status = answer.Result().Status();
            if (!RoomConfigWin::ConfigStatus::isSucress(status))
                return RoomConfigWin::ConfigStatus::openErrorWin(status);
            refreshUIDisp_ = engine::untilTrue(offer).bindTo(*this).subscribe();
        }));
}

}
