// The way to the relay by hand: one connection, with a lobby and its room. All that is logged shows beside the buttons.
#include "net/realtime/ZrqWebSocket3.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/ComponentEx.h"
#include "engine/machine/Device.h"
#include "engine/machine/LogLines.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"

namespace Sandbox {

using engine::Gui;
using Facade = Trevok::ZrqWebSocket::ZrqWebSocket3;
namespace Answers = WebApi::Decoder::Api;

// Hand-driven client for one relay connection. connect logs in to learn the addresses and keys;
// createRoom and joinRoom ask the matching service first and the relay second, because the relay
// call needs values from that answer. The methods show no results themselves: what happens is read
// from the lines gathered in log_.
class ZrqWebSocket3Test : public ComponentEx {
public:
    void created() override {
        // Each new line goes in front, so the newest stands on top without scrolling.
        engine::logLines().bindTo(*this).subscribe(
            [this](const base::LogLine& line) { log_ = line.text + "\n" + log_; });
        zrqWebSocket_ = std::make_shared<Facade>();
        // The switch is static and not tied to this one connection, which is why destroyed turns
        // it off again.
        Facade::IsLogging(true); // the library's own lines, too
        // No handler is passed, as the log is the only output. The events are hooked up before
        // connect can be pressed, so early ones aren't missed.
        const auto hear = [this](const auto& events) { events.bindTo(*this).subscribe(); };
        hear(zrqWebSocket_->OnJoinMemberAsObservable());
        hear(zrqWebSocket_->OnAddMemberAsObservable());
        hear(zrqWebSocket_->OnRemoveMemberAsObservable());
        hear(zrqWebSocket_->OnReceiveAsObservable());
        hear(zrqWebSocket_->OnChatReceiveAsObservable());
        hear(zrqWebSocket_->OnErrorAsObservable());
    }
    void started() override {
        userName_ = std::to_string(Configs::UserId());
        // Drawing waits for this, so the field first appears with the real user id and not with
        // the initial 1.
        isSetup_ = true;
    }
    void destroyed() override {
        zrqWebSocket_->Dispose();
        Facade::IsLogging(false);
    }

    void immediateGui() override {
        if (!isSetup_) return;
        Gui::beginArea({4, 0, 256, 720});
        showFields();
        showButtons();
        Gui::endArea();
        Gui::beginArea({270, 8, 400, 512});
        if (Gui::button("ログクリア", high())) log_.clear();
        Gui::textArea(log_, {Gui::minHeight(400)});
        Gui::endArea();
    }

private:
    static engine::GuiOptions high() { return {Gui::minHeight(30)}; }
    static void ignore(std::exception_ptr) {} // it stands in the log
    template <class T>
    void run(const engine::Stream<T>& stream) {
        // For calls whose result isn't needed here: values are dropped, errors go to ignore, and
        // the binding ends the subscription with this component.
        stream.bindTo(*this).subscribe([](const T&) {}, ignore);
    }

    void showFields() {
        Gui::label("接続先 : ");
        const std::string name(base::trimmed(Gui::textField(userName_, high())));
        // Only text that parses as an int is taken over. Typing 12a or emptying the field leaves
        // userName_ as it was, and the next pass draws the old number again.
        if (const auto number = base::tryParse<int>(name)) {
            clientId_ = *number;
            userName_ = std::to_string(clientId_);
        }
        // For reading only: the returned text is dropped, so typing here changes nothing. Hosts
        // are empty and ports 0 until a login is answered.
        Gui::textArea(base::format("udp:{0}:{1}\nrpc:{2}:{3}", udpHost_, udpPort_, rpcHost_, rpcPort_), high());
        Gui::space(7.5f);
        // The caller's string is edited in place and trimmed on each pass, so an id pasted with
        // spaces around it still works.
        const auto field = [](const char* title, std::string& text) {
            Gui::label(title);
            text = base::trimmed(Gui::textField(text, high()));
        };
        field("ロビーId : ", lobbyId_);
        field("部屋Id : ", roomId_);
        field("キック対象 : ", targetId_);
        Gui::space(7.5f);
    }

    void showButtons() {
        const base::Bytes bytes{5, 6, 7, 8};
        const auto button = [](const char* name) { return Gui::button(name, high()); };
        if (button("接続")) connect();
        if (button("部屋を作成")) createRoom();
        if (button("部屋に入る")) joinRoom();
        if (button("部屋から出る")) run(zrqWebSocket_->leaveRoom());
        if (button("送信")) zrqWebSocket_->send("", 1234, bytes);
        if (button("送信保証")) run(zrqWebSocket_->sendReliable("", 1234, bytes));
        if (button("チャット"))
            run(zrqWebSocket_->sendChat("文字送る:" + engine::device().localNow().text("yyyy/MM/dd HH:mm:ss zzz")));
        if (button("部屋メンバー一覧")) run(zrqWebSocket_->getRoomMembers());
        if (button("キック")) kickUser();
        if (button("切断")) run(zrqWebSocket_->disconnect());
    }

    // --- what the buttons do

    void connect() {
        // The relay is contacted only inside the answer, since hosts, ports and cipher all come
        // from it.
        WebApi::Caller::api_relay_login({}).bindTo(*this).subscribe(
            [this](const Answers::Relay::Login& answer) {
                // Only the first agent counts, hence the break. An empty list leaves the host and
                // port of an earlier login, or the initial empty host and port 0.
                for (const auto& agent : answer.Result().Agents().Udp()) {
                    udpHost_ = agent.Host().value_or("");
                    udpPort_ = int(agent.Port());
                    break;
                }
                for (const auto& agent : answer.Result().Agents().Rpc()) {
                    rpcHost_ = agent.Host().value_or("");
                    rpcPort_ = int(agent.Port());
                    break;
                }
                const auto cipher = answer.Result().Cipher();
                zrqWebSocket_->connect({std::to_string(Configs::UserId()), rpcHost_, rpcPort_, udpHost_, udpPort_,
                                        cipher.SessionId().value_or(""), cipher.Key().value_or(""),
                                        cipher.Nonce().value_or(""), cipher.MacKey().value_or("")});
            },
            ignore);
    }

    void createRoom() {
        WebApi::Caller::api_matching_create_lobby({{"section_id", "section_001"},
                                                   {"multi_level_range", 0},
                                                   {"level_range", 0},
                                                   {"visible", false},
                                                   {"listable_mutual_follow", false}})
            .bindTo(*this)
            .subscribe(
                [this](const Answers::Matching::CreateLobby& answer) {
                    const auto lobby = answer.Result().Lobby();
                    // Both ids land in the fields on screen, where they can be read off for a
                    // second client; joinRoom uses the same two.
                    roomId_ = lobby.RoomId().value_or("");
                    lobbyId_ = std::to_string(lobby.LobbyId());
                    run(zrqWebSocket_->createRoom(roomId_, 4));
                },
                ignore);
    }

    void joinRoom() {
        // Needs both ids, the lobby's as a number; otherwise the press sends nothing.
        const auto lobby = base::tryParse<int>(lobbyId_);
        if (roomId_.empty() || !lobby) return;
        WebApi::Caller::api_matching_join_lobby({{"lobby_id", *lobby}})
            .bindTo(*this)
            .subscribe(
                [this](const Answers::Matching::JoinLobby& answer) {
                    // State 0 is the one answer that goes on to the relay.
                    if (answer.Result().State() != 0) return base::log("the lobby can't be joined");
                    // The slot comes from the lobby's answer, while roomId_ is read only now, so
                    // an edit made during the request counts.
                    run(zrqWebSocket_->joinRoom(roomId_, int(answer.Result().Lobby().SlotNumber())));
                },
                ignore);
    }

    void kickUser() {
        if (!targetId_.empty()) run(zrqWebSocket_->kickUser(targetId_));
    }

    std::shared_ptr<Facade> zrqWebSocket_;
    std::string userName_ = "1";
    int clientId_ = 1;
    std::string roomId_, lobbyId_, targetId_, log_;
    std::string udpHost_, rpcHost_;
    int udpPort_ = 0, rpcPort_ = 0;
    bool isSetup_ = false;
};

}

COMPONENT(Sandbox::ZrqWebSocket3Test)
