#include "benches/Bench.h"
#include "benches/GamePlayer.h"
#include <chrono>
#include <stdexcept>

namespace {

const char* const journey =
    "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"始める\" \"タッチしてスタート\"";

double secondsToGame(const LocalServer& server) {
    std::string bin = LocalServer::world().parent_path() / "bin", answer;
    Process client;
    auto start = std::chrono::steady_clock::now();
    client.start({bin + "/client", "--world", LocalServer::world(), "--data", server.folder() + "/player", "--server",
                  server.folder(), "--headless", "--walk", "{line}"},
                 server.folder() + "/client.log");
    client.send(journey);
    if (!client.receive(answer, 120) || answer != "ok") throw std::runtime_error(answer);
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    client.send("quit");
    client.wait();
    return seconds;
}

}

// From the launch of the program until the player stands in the game: on a fresh device, and later.
BENCH(start) {
    double fresh = 1e9, installed = 1e9;
    for (int i = 0; i < 3; i++) {
        LocalServer server = LocalServer::beside();
        fresh = std::min(fresh, secondsToGame(server));
        installed = std::min(installed, secondsToGame(server));
    }
    bench::print("start-fresh", fresh);
    bench::print("start-installed", installed);
}

// The same before a window, where frames take their time. Once only: a second start would find much of the first.
BENCH(start_window) {
    LocalServer server = LocalServer::beside();
    secondsToGame(server);
    GamePlayer player(std::move(server));
    bench::print("start-window", player.watch({journey}));
}
