/*
 * Holds two benches of the whole game. The first starts the client as a process of its own, has it
 * open its screens, and reads from its log how long each took. The second plays inside this
 * process and measures the processor time that a drawn frame costs on two pages.
 */
#include "benches/Bench.h"
#include "benches/GamePlayer.h"
#include "engine/machine/Screen.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <cmath>
#include <ctime>
#include <fstream>
#include <map>
#include <stdexcept>

// What each page, sub page and window needs from the call that opens it until it is drawn. More than 16 ms is a frame
// that the player misses.
BENCH(pages) {
    LocalServer server = LocalServer::beside();
    const std::string bin = LocalServer::world().parent_path() / "bin", log = server.folder() + "/client.log";
    // Runs one client from start to end: sends a single step, needs "ok" as the answer, then quits
    // and waits for the process, so the log can be read afterwards.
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
    // The runs share one data folder, so the first start with its agreement is gone through here,
    // outside the measured runs.
    play({}, "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"始める\" \"タッチしてスタート\"");

    std::map<std::string, double> best;
    for (int i = 0; i < 3; i++) {
        play({"--scene", "gameScreens"}, "wait \"All screens were open\"");
        std::ifstream lines(log);
        for (std::string line; std::getline(lines, line);) {
            const size_t at = line.find("screen ");
            const size_t last = line.rfind(' ');
            // In "screen Shop 48" the name starts at 7 and the last space is at 11, which gives
            // "Shop" and 0.048 s. A line without a name or a number after it is skipped.
            if (at == line.npos || last <= at + 7) continue;
            const std::string name = line.substr(at + 7, last - at - 7);
            const double seconds = std::atof(line.c_str() + last) / 1000;
            auto [it, isNew] = best.try_emplace(name, seconds);
            // Only the least time stays, so reading a line twice does no harm.
            it->second = std::min(it->second, seconds);
        }
    }
    // The seconds come first in the pair, so that the sort goes by them.
    std::vector<std::pair<double, std::string>> slowest;
    for (const auto& [name, seconds] : best) slowest.emplace_back(seconds, name);
    std::sort(slowest.rbegin(), slowest.rend());
    for (const auto& [seconds, name] : slowest) bench::print(name, seconds);
}

// --- what a picture costs

static double timeOf(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// All cores together, where they make the pictures.
static void printPicture(GamePlayer& player, const std::string& name) {
    constexpr int Frames = 20;
    double all = 1e9, own = 1e9;
    engine::Screen::setDrawn(true);
    for (int round = 0; round < 7; round++) {
        // The process clock adds up its threads: four that are busy for 10 ms count as 40 ms.
        const double allBefore = timeOf(CLOCK_PROCESS_CPUTIME_ID), ownBefore = timeOf(CLOCK_THREAD_CPUTIME_ID);
        for (int i = 0; i < Frames; i++) {
            player.frame();
            // Waits until the picture is finished, so its work falls into the frame that caused
            // it.
            glFinish();
        }
        // The two minima are taken separately and may come from different rounds.
        all = std::min(all, (timeOf(CLOCK_PROCESS_CPUTIME_ID) - allBefore) / Frames);
        own = std::min(own, (timeOf(CLOCK_THREAD_CPUTIME_ID) - ownBefore) / Frames);
    }
    bench::printNoted(name, all, "of them the main thread " + std::to_string(std::lround(own * 1000)) + "ms");
}

BENCH(pictures) {
    GamePlayer player;
    player.play({"pause 3"});
    printPicture(player, "picture-home");
    player.play({"tap Missions", "wait \"まとめて受け取る\"", "pause 3"});
    printPicture(player, "picture-missions");
}
