// The room layer by hand: packets, and agreements on a state and on a moment. It needs a room, which the page beside it
// enters.
#include "base/Format.h"
#include "core/ComponentEx.h"
#include "engine/Object.h"
#include "engine/Random.h"
#include "engine/widgets/Gui.h"
#include "net/realtime/rtc/PvPMatchingUtility.h"
#include "net/realtime/rtc/WebMatchingProcessor.h"

namespace Sandbox::MatchingTest {

using engine::Gui, engine::Rect;

// A socket of its own, and what is said through it.
class MatchingTestProtocol3 : public ComponentEx {
public:
    // Only the numbers of Hoge and Gaa, 1 and 4, are used, as bounds for the draw in sync().
    enum class SyncMode { None, Hoge, Foo, Bar, Gaa };
    struct Hoge {
        static constexpr std::string_view TypeName = "Hoge";
        float aaa = 0, bbb = 0, ccc = 0, ddd = 0;
        // Lists the members in one fixed order. As p is a template parameter, the same list gives
        // writable references for a packet that is filled and read-only ones for a const packet.
        static auto fields(auto& p) { return std::tie(p.aaa, p.bbb, p.ccc, p.ddd); }
        std::string toString() const { return base::format("aaa:{0},bbb:{1},ccc:{2},ddd:{3}", aaa, bbb, ccc, ddd); }
    };
    // Declared before the two protocols that are built on it, so it is destroyed after them.
    std::unique_ptr<RTC::Socket> Socket;

    // Must run before send(), sync() or syncTime(), which use the objects made here without a
    // test. The socket comes first, as the packet handler and both protocols are attached to it.
    void setup(std::function<void(const Hoge&)> resv, std::shared_ptr<RTC::ClientContext> context) {
        resv_ = std::move(resv);
        Socket = RTC::Socket::create(std::move(context));
        Socket->open(4);
        Socket->receive<Hoge>([this](RTC::Member* sender, const Hoge& packet) { recv(sender, packet); });
        syncState_ = std::make_unique<Common::Network::SyncStateProtocol>(*Socket, 0);
        timeSyncState_ = std::make_unique<Common::Network::TimeSyncProtocol>(*Socket);
    }
    void send(const Hoge& packet) { Socket->send(packet); }
    void recv(RTC::Member*, const Hoge& packet) {
        // The sender is not passed on, and without a receiver the packet is dropped.
        if (resv_) resv_(packet);
    }
    // Nobody is called back where one runs already, or there is no room.
    void sync(std::function<void()> callback) {
        // The state is drawn, not chosen: clients with the same seed get the same sequence, so
        // they name the same state as long as they have drawn equally often. The draw happens
        // before sync() is entered, so a call that it turns down uses one up too.
        syncState_->sync(xorshift_.range(int(SyncMode::Hoge), int(SyncMode::Gaa)), std::move(callback));
    }
    void syncTime(std::function<void()> callback) { timeSyncState_->sync(100, std::move(callback)); }

private:
    std::function<void(const Hoge&)> resv_;
    std::unique_ptr<Common::Network::SyncStateProtocol> syncState_;
    std::unique_ptr<Common::Network::TimeSyncProtocol> timeSyncState_;
    PMath::Xorshift xorshift_{base::hashName("hogehoge").value}; // the same draws for everybody
};

class MatchingTest : public ComponentEx {
public:
    // The protocol sits on a child object and shares the context of the matching utility, so the
    // socket works in the room that utility_ joins. The member list in immediateGui() reads the
    // same context.
    void created() override {
        context_ = utility_.Manager()->State()->Context;
        protocol_ = engine::Object::create("Protocol", transform())->add<MatchingTestProtocol3>();
        protocol_->setup([this](const Hoge& packet) { resvData_ = packet.toString(); }, context_);
    }
    // The utility is driven from here, once a frame, and is disposed with the component.
    void eachUpdate() override { utility_.update(); }
    void destroyed() override { utility_.Dispose(); }

    void immediateGui() override {
        Gui::scaleAbout({0.62f, 0.62f}, {90, 880}); // in the middle of the room's page
        Gui::box(Rect{0, 0, 1060, 560});
        Gui::label(Rect{16, 4, 900, 84}, "MatchingTestProtocol3\n状態:" + status_, &guiStyle_);
        // Two areas side by side: the buttons at the left, at the right the last packets and the
        // members of the room. Each beginArea() needs its endArea().
        Gui::beginArea({16, 92, 200, 468});
        showButtons();
        Gui::endArea();
        Gui::beginArea({240, 92, 800, 468});
        Gui::label("プレイヤー情報");
        Gui::label("送信:" + sendData_);
        Gui::label("受信:" + resvData_);
        for (const RTC::Member* member : context_->RoomData().Members()) Gui::label(lineOf(*member));
        Gui::endArea();
    }

private:
    using Hoge = MatchingTestProtocol3::Hoge;

    void showButtons() {
        const auto button = [](const char* name) { return Gui::button(name, {Gui::minHeight(64)}); };
        // Sets the status and empties both packet lines. It is captured by value in the callbacks
        // of join() and leave(), as those may run after this method has returned.
        const auto clear = [this](std::string status) {
            status_ = std::move(status);
            sendData_ = resvData_ = "";
        };
        if (button("接続")) {
            // Stands until join() reports, and is then replaced by True or False.
            status_ = "接続中:";
            utility_.join("", [clear](bool isJoined) { clear(isJoined ? "True" : "False"); });
        }
        if (button("切断")) {
            status_ = "切断中";
            utility_.leave([clear] { clear(""); });
        }
        if (button("キャンセル")) utility_.cancel();
        if (button("送信")) {
            // Four separate draws, so that each packet can be told from the one before; the same
            // text is shown as sent here and as received at the other side.
            const auto draw = [] { return engine::Random::range(0.0f, 10.0f); };
            const Hoge packet{draw(), draw(), draw(), draw()};
            sendData_ = packet.toString();
            protocol_->send(packet);
        }
        if (button("同期")) {
            // Set before the call, so that a callback which comes at once is not overwritten.
            // Where no callback comes, this text stays until another button changes it.
            status_ = "同期中";
            protocol_->sync([this] { status_ = "同期完了"; });
        }
        if (button("時間同期")) {
            // Ends with the same text as the agreement on a state, so the two can't be told apart
            // once they are done.
            status_ = "時間同期中";
            protocol_->syncTime([this] { status_ = "同期完了"; });
        }
    }

    static std::string lineOf(const RTC::Member& m) {
        std::string line = base::format("{0}:userid: {1} isOnline: {2} : {3}", m.SlotId, m.UserId,
                                        m.IsOnline ? "OK" : "NG", m.IsSelf ? "自分" : "他人");
        // Times and counts of sending and receiving are added only to the own line; other members
        // end after the mark for self or other.
        if (m.IsSelf)
            line += base::format(" send:{0:0.0} ct:{1} recv:{2:0.0} ct:{3}", m.LastSendTime, m.SendCount,
                                 m.LastRecvTime, m.RecvCount);
        return line;
    }

    Common::Network::PvPMatchingUtility utility_{nullptr};
    std::shared_ptr<RTC::ClientContext> context_;
    engine::Ref<MatchingTestProtocol3> protocol_;
    const engine::GuiStyle guiStyle_{.fontSize = 30};
    std::string status_, sendData_, resvData_;
};

}

COMPONENT(Sandbox::MatchingTest::MatchingTestProtocol3)
COMPONENT(Sandbox::MatchingTest::MatchingTest)
