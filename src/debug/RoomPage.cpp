/*
 * Drives an online room by hand, with buttons for creating, joining, getting ready, barriers,
 * chat, kicking, leaving and starting a battle. enter() is the long path: begin() builds the
 * state, the manager and the socket, then it connects, asks the matching API for a lobby and
 * enters the room with the lobby's data. Each frame eachUpdate() updates the manager first, then
 * hear() turns chat and lost rooms into lines for say(), and showMembers() rewrites the slots.
 */
#include "debug/RoomPage.h"
#include "app/Game.h"
#include "assets/SceneResources.h"
#include "battle/BattleStartSetting.h"
#include "battle/sync/RoomChatContainer.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "engine/Object.h"
#include "net/realtime/SyncStatus.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/realtime/rtc/Manager.h"
#include "net/realtime/rtc/Socket.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/wire/QuestKind.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Debug {

COMPONENT(RoomPage)

constexpr size_t LinesShown = 8;

RoomPage::RoomPage() = default;
RoomPage::~RoomPage() = default;

void RoomPage::fields(engine::Fields& f) {
    f("number_", number_);
    f("report_", report_);
    f("members_", members_);
    f("input_", input_);
    f("buttons_", buttons_);
}

void RoomPage::started() {
    addButton("Create", &RoomPage::create);
    addButton("Join", &RoomPage::join);
    addButton("Ready", &RoomPage::ready);
    addButton("Barrier", &RoomPage::barrier);
    addButton("Battle", &RoomPage::battle);
    addButton("Chat", &RoomPage::chat);
    addButton("Stamp", &RoomPage::stamp);
    addButton("Kick", &RoomPage::kick);
    addButton("Leave", &RoomPage::leave);
    room_ = WebSocketServer::Instance();
    players_ = Synchronizer2::Instance();
    say(room_ && players_ ? "nobody is here yet" : "this scene has no room");
}

void RoomPage::addButton(const char* name, void (RoomPage::*act)()) {
    engine::Object* button =
        engine::instantiate(SceneResources::load<engine::Object>("pieces/Button").get(), buttons_->transform());
    button->getInChildren<UI::UITextEx>()->setText(name);
    button->get<UI::UIButtonEx>()->onClick.add([this, act] { (this->*act)(); });
}

std::string RoomPage::typed() const {
    // Reading empties the box, so call this once per action and keep the result.
    const std::string text = input_->Text();
    input_->setText("");
    return text;
}

void RoomPage::say(const std::string& what) {
    said_.push_back(what);
    if (said_.size() > LinesShown) said_.erase(said_.begin());
    std::string text;
    for (const std::string& line : said_) text += line + "\n";
    report_->setText(text);
}

// --- the way into a room, and out of it

void RoomPage::create() { start(enter("")); }
void RoomPage::join() { start(enter(typed())); }

// Called anew for each connection. The manager and the socket work on the same state, so both have
// to be made from this one.
void RoomPage::begin() {
    const auto state = std::make_shared<RTC::StateAutomaton>();
    state->setup(WebSocketServer::ROOM_MEMBER_CAPACITY);
    manager_ = std::make_unique<RTC::Manager>(state);
    socket_ = RTC::Socket::create(state->Context);
    room_->setup();
    players_->setup(room_);
}

// roomId is taken by value because the routine outlives the call and could lose a reference at the
// first wait. An empty one asks for a new lobby, a filled one joins the lobby of that room. The
// failures tested here return early, so the last lines run only once the player is in.
engine::Routine RoomPage::enter(std::string roomId) {
    // A press while connected does nothing; begin() would otherwise replace the manager in use.
    if (room_->IsConnected()) co_return;
    begin();
    const auto connection = room_->connect().first().run();
    co_await connection;
    if (connection.error()) {
        say("no connection");
        manager_->Dispose();
        co_return;
    }
    int64_t lobby = 0;
    int slot = 1;
    if (roomId.empty()) {
        const auto answer =
            co_await WebApi::Caller::api_matching_create_lobby({{"section_id", "section_001"},
                                                                {"multi_level_range", 0},
                                                                {"level_range", 0},
                                                                {"quest_type", int(WebApi::QuestKind::MultiQuest)}});
        lobby = answer.Result().Lobby().LobbyId();
        roomId = answer.Result().Lobby().RoomId().value_or("");
    } else {
        const auto answer = co_await WebApi::Caller::api_matching_join_lobby({{"room_id", roomId}});
        if (answer.Result().State() != 0) {
            say("no way in: " + std::to_string(answer.Result().State()));
            leave();
            co_return;
        }
        lobby = answer.Result().Lobby().LobbyId();
        slot = int(answer.Result().Lobby().SlotNumber());
    }
    // The creator keeps slot 1 and opens the room; somebody given slot 3 by the lobby calls
    // joinRoom() with 3.
    const auto entry = (slot == 1 ? room_->createRoom(lobby, roomId) : room_->joinRoom(lobby, roomId, slot)).run();
    co_await entry;
    if (entry.error()) {
        say("the room refuses");
        leave();
        co_return;
    }
    number_->setText("Room " + roomId);
    players_->requestUpdatePlayerSetting();
    players_->setSyncMainStatusCallback(static_cast<int>(SyncStatus::Ready), [this](bool isAgreed) {
        say(isAgreed ? "all are ready" : "not all were ready");
    });
    say("in");
}

void RoomPage::leave() {
    // Set before the request, because the end of the room shows up later, in hear(), which uses
    // this to tell a wanted exit from a lost room.
    isLeaving_ = true;
    room_->leaveRoom().subscribe([](engine::Unit) {}, [this](std::exception_ptr) { say("it can't leave"); });
}

// --- together

void RoomPage::ready() { players_->requestSyncMainStatus(SyncStatus::Ready); }

// Counts before use: the first press is barrier 1 and waits for progress 501, the second for 502.
void RoomPage::barrier() { start(passBarrier(++barriers_)); }

// Before the first one it is settled who plays, as at the beginning of a battle.
engine::Routine RoomPage::passBarrier(int number) {
    // The host sends the progress and the member list; everybody, host included, waits until it
    // has come. The flag is cleared once used, and fixing the members keeps later barriers out of
    // this branch.
    if (!players_->IsFixedMember()) {
        if (players_->IsGameHost())
            players_->requestUpdateGameProgress("a game of the room page", false, players_->StockMemberList());
        while (!players_->IsSameHostProgress() || !players_->IsRecieveCondition()) co_await engine::nextFrame();
        players_->IsRecieveCondition(false);
        players_->fixBattleMember();
    }
    constexpr int beforeFirst = 500;
    players_->waitSameAllProgress(beforeFirst + number,
                                  [this, number] { say("all passed barrier " + std::to_string(number)); });
}

void RoomPage::battle() {
    auto setting = std::make_shared<BattleStartSetting>();
    setting->isOnlineMode = true;
    setting->questType = WebApi::QuestKind::MultiQuest;
    const std::string stage = typed();
    setting->stageCode = stage.empty() ? "stage_001" : stage;
    setting->stageTable = std::make_shared<Stage_Data_StoryTableAccessor>();
    setting->questInfo = BattleStartSetting::QuestNmlInfo{"section_001", 1};
    UserStatus::Instance()->battleSetting = setting;
    object()->setActive(false);
    Game::Instance()->createBattle();
}

void RoomPage::chat() { players_->requestMessageChat(typed()); }
void RoomPage::stamp() { players_->requestStampChat(7); }
void RoomPage::kick() {
    // atoi() gives 0 for text that is no number. When the slot yields no user id, nobody is
    // kicked.
    const std::string user = room_->Slot2Id(atoi(typed().c_str()));
    if (!user.empty()) room_->Socket()->kickUser(user).subscribe({}, [this](std::exception_ptr) { say("she stays"); });
}

// --- what it shows

void RoomPage::eachUpdate() {
    if (!room_ || !players_) return;
    if (manager_) manager_->update();
    hear();
    showMembers();
}

void RoomPage::hear() {
    auto& chat = players_->Chat();
    std::vector<std::pair<int64_t, std::string>> news;
    for (const auto& message : chat.msgLog)
        news.emplace_back(message.date, std::to_string(std::max(1, message.fromUserId)) + ": " + message.message);
    for (const auto& stamp : chat.stampLog)
        news.emplace_back(stamp.date,
                          std::to_string(std::max(1, stamp.fromUserId)) + " stamps " + std::to_string(stamp.stampId));
    std::ranges::sort(news);
    // The logs are read whole each frame, and told_ is the date of the newest line already said:
    // with told_ at 100, dates 90, 100 and 120 give one new line. It moves on after the loop, so
    // new lines that share a date in one frame are all said.
    for (const auto& [date, text] : news)
        if (date > told_) say(text);
    if (!news.empty()) told_ = std::max(told_, news.back().first);

    const bool isInRoom = room_->IsInRoom();
    // The exchange stands first so that wasInRoom_ is renewed whatever the other test gives; the
    // branch runs once, in the frame that finds the room gone.
    if (std::exchange(wasInRoom_, isInRoom) && !isInRoom) {
        say(std::exchange(isLeaving_, false) ? "out"
            : players_->IsAppTimeoutError()  ? "the host is silent"
            : players_->IsRoomBroken()       ? "room broken"
                                             : "disconnected");
        number_->setText("Room");
    }
    if (manager_ && manager_->State() && !isInRoom && players_->IsDisconnectError() && !room_->IsConnected())
        manager_->Dispose(); // the next connection begins anew
}

void RoomPage::showMembers() {
    static constexpr const char* stability[] = {"silent", "poor", "fair", "good"};
    for (size_t i = 0; i < members_.size(); ++i) {
        // Slots count from 1, members_ and getPlayerName() from 0: members_[2] shows slot 3.
        const int slot = int(i) + 1;
        const std::string user = room_->IsInRoom() ? room_->Slot2Id(slot) : "";
        std::string text = std::to_string(slot) + "  ";
        if (user.empty()) {
            text += "–";
        } else {
            const std::string name = players_->getPlayerName(int(i)).value_or("");
            const auto* status = players_->getMainStatus(user);
            const bool isReady = status && status->mainStatus == static_cast<int>(SyncStatus::Ready);
            // Without a name the user id stands in. The stability indexes the four words above, so
            // it has to lie in 0 to 3.
            text += (name.empty() ? user : name) + (isReady ? "  ready  " : "  waits  ") +
                    stability[players_->getNetworkStability(user)];
        }
        members_[i]->setText(text);
    }
}

}
