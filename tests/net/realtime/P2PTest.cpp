/*
 * Runs four P2PManagers on loopback and checks that a packet is credited to the buddy it came
 * from, and that one from a manager the receiver hasn't added isn't reported.
 */
#include "net/realtime/relay/P2PManager.h"
#include <chrono>
#include <gmock/gmock.h>

using namespace Vell;

namespace {

TEST(P2P, CreditsWhoHasSentIt) {
    struct Player {
        explicit Player(const char* uid) : manager(uid) {
            manager.Start("127.0.0.1", 1);
            manager.OnReceive.add([this](const std::string& from, const base::Bytes& packet) {
                std::lock_guard lock(mutex);
                heard.push_back(from + std::to_string(packet.at(0)));
            });
        }
        void meet(const Player& other, const char* uid) { manager.AddBuddy(uid, "127.0.0.1", other.manager.LocalPort); }
        size_t count() {
            std::lock_guard lock(mutex);
            return heard.size();
        }
        // Declared before manager and so destroyed after it, as its handler uses both.
        std::mutex mutex;
        std::vector<std::string> heard;
        P2PManager manager;
    };
    Player a("a"), b("b"), c("c"), stranger("s");
    a.meet(b, "b"), a.meet(c, "c");
    b.meet(a, "a"), c.meet(a, "a"), stranger.meet(a, "a");
    stranger.manager.SendTo("a", {9});
    b.manager.Broadcast({1});
    for (int i = 0; i < 2000 && a.count() < 1; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Sent only once b's packet is in, so that the order b1, c2 is certain.
    c.manager.SendTo("a", {2});
    for (int i = 0; i < 2000 && a.count() < 2; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // heard is read without the lock below, so the manager is stopped first.
    a.manager.Stop();
    EXPECT_THAT(a.heard, testing::ElementsAre("b1", "c2"));
}

}
