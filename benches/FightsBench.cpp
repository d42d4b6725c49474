#include "base/Json.h"
#include "benches/Bench.h"
#include "tests/tools/LocalServer.h"
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <stdexcept>
#include <thread>

// Each stage, played by the auto-pilot in the real client, without drawing. The numbers of enemies and waves are right
// when the seconds are near the wanted ones, and won or lost as they should be.
namespace {

using base::Value;

struct Fight {
    const char* name;
    const char* way; // the developers' button at home that begins it
    int level;       // of all girls; they wear what everybody has
    bool byHand;     // as somebody who knows nothing, else by auto-pilot
    int seconds;     // that it should take; 0: any
    bool isWon = true;
};
constexpr Fight fights[] = {
    {"stage_001", "Battle", 1, false, 94},   {"stage_002", "Pier", 3, false, 119},
    {"stage_003", "Giant", 5, false, 219},   {"stage_003 hard", "Hard giant", 10, false, 0, false},
    {"stage_004", "Hold out", 4, false, 60}, {"stage_101", "Room's giant", 5, true, 0},
    {"stage_001", "Battle", 1, true, 43},    {"stage_002", "Pier", 3, true, 56},
    {"stage_003", "Giant", 5, true, 94}};
constexpr int Times = 10;

struct End {
    bool isWon = false;
    int64_t seconds = 0; // of game time, without what comes before and after the fight
    int left = 0;        // girls
};

std::string party(int level) {
    std::vector<Value> units;
    for (const char* id : {"cbase_005_01", "cbase_006_01", "cbase_007_01"})
        units.push_back(Value::map({{"unit_id", id},
                                    {"costume_id", "none"},
                                    {"level", level},
                                    {"exp", 0},
                                    {"gradeup_count", 0},
                                    {"created_at", 0},
                                    {"accessory0_id", "none"},
                                    {"accessory1_id", "none"},
                                    {"accessory_ids", Value::list({})},
                                    {"passive_skills", Value::list({})},
                                    {"combat_weapon_number", 0},
                                    {"shooting_weapon_number", 0},
                                    {"arm_number", 0},
                                    {"leg_number", 0}}));
    return base::writeJson(Value::map({{"units", units}}));
}

// What the client has told the server.
End endOf(const LocalServer& server) {
    for (const std::string& line : server.requests()) {
        const size_t at = line.find("singlequest/end_stage {");
        if (at == line.npos) continue;
        const Value request = base::readJson(line.substr(line.find('{', at)));
        End end{request["is_win"].asBool()};
        for (const Value& area : request["logs"]["area_clear_time"].asList()) end.seconds += area.asInt64();
        for (const Value& girl : request["logs"]["remained_hp"].asList()) end.left += girl["value"].asInt64() > 0;
        return end;
    }
    throw std::runtime_error("the server hasn't heard of the end");
}

// The auto-pilot draws the same each time: what makes the battles differ is the moment at which it begins.
std::vector<std::string> stepsOf(const Fight& fight, int number) {
    std::vector<std::string> steps{
        "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"はじめる\" \"タッチしてスタート\"",
        "tap \"" + std::string(fight.way) + "\"",
        "wait Auto-pilot",
        "wait \"ろ！\"", // the rule
        "gone \"ろ！\"",
        "pause " + std::to_string(number * 0.07)};
    if (!fight.byHand) steps.emplace_back("tap Auto-pilot");
    steps.push_back("until Pages_Frame_StageResult_BootupPage " + std::string(fight.byHand ? "fight Field" : "tap") +
                    " \"はい\" \"あきらめる\" \"つぎへ\"");
    return steps;
}

End play(const Fight& fight, int number) {
    LocalServer server = LocalServer::beside();
    server.command("owns " + party(fight.level));
    const std::string bin = LocalServer::world().parent_path() / "bin";
    Process client;
    client.start({bin + "/client", "--world", LocalServer::world(), "--data", server.folder() + "/player", "--server",
                  server.folder(), "--headless", "--walk", "{line}"},
                 server.folder() + "/client.log");
    for (const std::string& step : stepsOf(fight, number)) {
        client.send(step);
        std::string answer;
        if (!client.receive(answer, 600) || answer != "ok") throw std::runtime_error(step + ": " + answer);
    }
    client.send("quit");
    client.wait();
    return endOf(server);
}

void print(const Fight& fight, const std::vector<End>& ends) {
    std::vector<int64_t> seconds;
    double sum = 0, left = 0;
    for (const End& end : ends) {
        seconds.push_back(end.seconds);
        sum += double(end.seconds);
        left += end.left;
    }
    const auto [least, most] = std::minmax_element(seconds.begin(), seconds.end());
    const auto won = std::count_if(ends.begin(), ends.end(), [](const End& end) { return end.isWon; });
    const double count = double(ends.size());
    printf("%-15s level %2d  %-10s %4.0f s (%ld to %ld)  won %ld of %zu  girls left %.1f   wanted: ", fight.name,
           fight.level, fight.byHand ? "by hand" : "auto-pilot", sum / count, long(*least), long(*most), long(won),
           ends.size(), left / count);
    if (fight.seconds) printf("%d s, ", fight.seconds);
    printf("%s\n", fight.isWon ? "won" : "lost");
    fflush(stdout);
}

}

BENCH(fights) {
    std::vector<std::vector<End>> ends(std::size(fights));
    std::mutex mutex;
    std::atomic<size_t> next = 0;
    std::vector<std::thread> sides;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++)
        sides.emplace_back([&] {
            for (size_t number; (number = next++) < std::size(fights) * Times;) {
                const size_t which = number / Times;
                try {
                    const End end = play(fights[which], int(number % Times));
                    const std::lock_guard lock(mutex);
                    ends[which].push_back(end);
                    if (ends[which].size() == Times) print(fights[which], ends[which]);
                } catch (const std::exception& error) {
                    fprintf(stderr, "%s: %s\n", fights[which].name, error.what());
                }
            }
        });
    for (std::thread& side : sides) side.join();
}
