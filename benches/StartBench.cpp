#include "benches/Bench.h"
#include "tests/tools/LocalServer.h"
#include <chrono>
#include <fstream>
#include <stdexcept>

namespace {

// The way into the game that the first walk goes, whatever it asks on it.
std::string journey() {
    std::ifstream walk("tests/walks/start-to-game.walk");
    for (std::string line; std::getline(walk, line);)
        if (line.starts_with("until ")) return line;
    throw std::runtime_error("the walk has no line that begins with \"until\"");
}

double secondsToGame(const LocalServer& server) {
    std::string bin = LocalServer::world().parent_path() / "bin", answer;
    Process client;
    auto start = std::chrono::steady_clock::now();
    client.start({bin + "/client", "--world", LocalServer::world(), "--data", server.folder() + "/player", "--server",
                  server.folder(), "--headless", "--walk", "{line}"},
                 server.folder() + "/client.log");
    client.send(journey());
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
