#include "benches/Bench.h"
#include "launcher/LocalServer.h"
#include <algorithm>
#include <fstream>
#include <map>
#include <stdexcept>

// What each page, sub page and window needs from the call that opens it until it is drawn. More than 16 ms is a frame
// that the player misses.
BENCH(pages) {
    LocalServer server = LocalServer::beside();
    const std::string bin = LocalServer::world().parent_path() / "bin", log = server.folder() + "/client.log";
    auto play = [&](std::vector<std::string> options, const std::string& step) {
        std::vector<std::string> command{
            bin + "/client", "--world",       LocalServer::world(), "--data", server.folder() + "/player",
            "--server",      server.folder(), "--headless",         "--walk", "{line}"};
        command.insert(command.end(), options.begin(), options.end());
        Process client;
        std::string answer;
        client.start(command, log);
        client.send(step);
        if (!client.receive(answer, 300) || answer != "ok") throw std::runtime_error(answer);
        client.send("quit");
        client.wait();
    };
    play({}, "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"始める\" \"タッチしてスタート\"");

    std::map<std::string, double> best;
    for (int i = 0; i < 3; i++) {
        play({"--scene", "gameScreens"}, "wait \"All screens were open\"");
        std::ifstream lines(log);
        for (std::string line; std::getline(lines, line);) {
            const size_t at = line.find("screen ");
            const size_t last = line.rfind(' ');
            if (at == line.npos || last <= at + 7) continue;
            const std::string name = line.substr(at + 7, last - at - 7);
            const double seconds = std::atof(line.c_str() + last) / 1000;
            auto [it, isNew] = best.try_emplace(name, seconds);
            it->second = std::min(it->second, seconds);
        }
    }
    std::vector<std::pair<double, std::string>> slowest;
    for (const auto& [name, seconds] : best) slowest.emplace_back(seconds, name);
    std::sort(slowest.rbegin(), slowest.rend());
    for (const auto& [seconds, name] : slowest) bench::print(name, seconds);
}
