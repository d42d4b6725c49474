#include "base/Json.h"
#include "benches/Bench.h"
#include "tests/tools/LocalServer.h"
#include <atomic>
#include <cstdio>
#include <fstream>
#include <mutex>
#include <stdexcept>
#include <thread>

// Each stage, played in the real client by five kinds of players, without drawing: ./bench fights, or for one stage
// ./bench fights-stage-002. docs/stages.md tells how to weigh a fight with it.
namespace {

using base::Value;

struct Player {
    const char* name;
    const char* step; // of a walk; null: she taps the button of the auto-pilot and watches
    const char* where = "Field";
};
constexpr Player players[] = {{"tapper", "tapper"},
                              {"beginner", "fight"},
                              {"skilled", "skilled"},
                              {"auto-pilot", nullptr},
                              {"presser", "presser", "Combat"}};

struct Stage {
    const char* name;
    const char* way; // the developers' button at home that begins it
    int level;       // of the girls and their weapons
    const char* wanted[std::size(players)];
};
constexpr Stage story1{"stage_001", "Battle", 1, {"", "won", "nobody falls", "won"}};
constexpr Stage story2{"stage_002", "Pier", 3, {"", "won", "nobody falls", "won"}};
constexpr Stage story3{"stage_003", "Giant", 5, {"mostly lost", "won, one falls", "nobody falls", ""}};
constexpr Stage story3Later{"stage_003", "Giant", 7, {"", "won", "nobody falls", "won"}};
constexpr Stage hard3{"stage_003_hard", "Hard giant", 14, {"lost", "often lost", "won", "", "two fall"}};
constexpr Stage event{"stage_004", "Hold out", 4, {"", "won", "nobody falls", "won"}};
constexpr Stage story5{"stage_005", "Stars", 7, {"lost", "won", "nobody falls", "won"}};
constexpr Stage story6{"stage_006", "Noise", 9, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage story7{"stage_007", "Tide", 11, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage hard1{"stage_001_hard", "Hard battle", 8, {"lost", "won, one falls", "won", ""}};
constexpr Stage hard2{"stage_002_hard", "Hard pier", 11, {"lost", "now and then lost", "won", ""}};
constexpr Stage hard5{"stage_005_hard", "Hard stars", 12, {"lost", "often lost", "nobody falls", ""}};
constexpr Stage hard6{"stage_006_hard", "Hard noise", 15, {"lost", "won, two fall", "nobody falls", ""}};
constexpr Stage hard7{"stage_007_hard", "Hard tide", 16, {"lost", "often lost", "nobody falls", ""}};
constexpr Stage hunt{"fro_stage_001", "Hunt", 6, {"", "won", "nobody falls", "won"}};
constexpr Stage lighthouse{"fro_stage_003", "Lighthouse", 10, {"lost", "won, two fall", "nobody falls", ""}};
constexpr Stage festa{"stage_festa", "Stalls", 5, {"", "won", "nobody falls", "won"}};
constexpr Stage golden{"stage_festa_gold", "Golden embers", 6, {"", "won", "nobody falls", ""}};
constexpr Stage closing{"stage_festa_close", "Closing time", 7, {"", "won", "nobody falls", ""}};
constexpr Stage shields{"stage_festa_shield", "Shields", 8, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage copies{"stage_festa_copy", "Two copies", 10, {"lost", "now and then lost", "nobody falls", ""}};
constexpr Stage wader{"stage_festa_giant", "Wader", 13, {"lost", "won, two fall", "nobody falls", ""}};
constexpr Stage nests{"stage_event_nests", "Two nests", 15, {"lost", "won, one falls", "nobody falls", ""}};
constexpr Stage dawn{"stage_event_dawn", "Until dawn", 17, {"lost", "now and then lost", "nobody falls", ""}};
constexpr Stage room{"stage_101", "Room's giant", 5, {}};

struct End {
    int64_t seconds = 0; // of game time, without what comes before and after the fight
    int64_t won = 0, fallen = 0, damage = 0, specials = 0, felled = 0; // felled: enemies
};

// LEVEL=8 GIRL=cbase_004_01 TIMES=10 PLAYER=skilled JOBS=2 ./bench fights-stage-001 weighs it otherwise.
std::string setting(const char* name, const std::string& otherwise) {
    const char* value = getenv(name);
    return value ? value : otherwise;
}

Value readFile(const std::string& path) {
    std::ifstream file(path);
    return base::readJson(std::string(std::istreambuf_iterator<char>(file), {}));
}

void replaceAll(std::string& text, const std::string& from, const std::string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}

// What a stranger has after her lessons: who is in front wears the four pieces that she was given, the others what
// everybody has.
std::string ownedAt(int level) {
    const Value lessons = readFile("content/server/tutorial.json")["account"];
    const std::string ako = "cbase_005_01", front = setting("GIRL", ako);
    std::vector<Value> units;
    for (const std::string& id : {ako, std::string("cbase_006_01"), std::string("cbase_007_01")}) {
        Value unit = lessons["units"].asList()[0].with("unit_id", id).with("costume_id", "none").with("level", level);
        if (id == ako)
            unit = unit.with("combat_weapon_number", 1)
                       .with("shooting_weapon_number", 2)
                       .with("arm_number", 1)
                       .with("leg_number", 2);
        units.push_back(unit);
    }
    const auto worn = [&](const char* kind, int itsLevel) {
        std::vector<Value> pieces;
        for (const Value& piece : lessons[kind].asList())
            pieces.push_back(piece.with("level", itsLevel).with("equipped_unit_id", ako));
        return Value(std::move(pieces));
    };
    std::string owned = base::writeJson(Value::map({{"units", Value(std::move(units))},
                                                    {"weapons", worn("weapons", level)},
                                                    {"equipments", worn("equipments", 1)},
                                                    {"parties", readFile("content/server/newcomer.json")["parties"]}}));
    if (front != ako) { // they change places
        replaceAll(owned, ako, "?");
        replaceAll(owned, front, ako);
        replaceAll(owned, "?", front);
    }
    return owned;
}

// What the client has told the server.
End endOf(const LocalServer& server) {
    for (const std::string& line : server.requests()) {
        const size_t at = line.find("quest/end_stage {");
        if (at == line.npos) continue;
        const Value request = base::readJson(line.substr(line.find('{', at)));
        const Value& logs = request["logs"];
        End end{.won = request["is_win"].asBool()};
        for (const Value& area : logs["area_clear_time"].asList()) end.seconds += area.asInt64();
        for (const Value& girl : logs["remained_hp"].asList()) end.fallen += girl["value"].asInt64() <= 0;
        for (const Value& girl : logs["taken_damage"].asList()) end.damage += girl["value"].asInt64();
        for (const Value& girl : logs["sp_skill_count"].asList()) end.specials += girl["value"].asInt64();
        for (const Value& enemy : logs["defeat_enemy"].asList())
            if (!enemy["enemyId"].asText().starts_with("enemy_91")) // scenery
                end.felled += enemy["value"].asInt64();
        return end;
    }
    throw std::runtime_error("the server hasn't heard of the end");
}

// The embers draw the same each time: what makes the battles differ is the moment at which she begins.
std::vector<std::string> stepsOf(const Stage& stage, const Player& player, int number) {
    std::vector<std::string> steps{
        "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"はじめる\" \"タッチしてスタート\"",
        "tap \"" + std::string(stage.way) + "\"",
        "wait Auto-pilot",
        "wait \"ろ！\"", // the rule
        "gone \"ろ！\"",
        "pause " + std::to_string(number * 0.11)};
    if (!player.step) steps.emplace_back("tap Auto-pilot");
    steps.push_back("until Pages_Frame_StageResult_BootupPage " +
                    (player.step ? player.step + std::string(" ") + player.where : "tap") +
                    " \"はい\" \"あきらめる\" \"つぎへ\"");
    return steps;
}

End play(const Stage& stage, const Player& player, int number) {
    LocalServer server = LocalServer::beside();
    server.command("owns " + ownedAt(std::stoi(setting("LEVEL", std::to_string(stage.level)))));
    const std::string bin = LocalServer::world().parent_path() / "bin";
    Process client;
    client.start({bin + "/client", "--world", LocalServer::world(), "--data", server.folder() + "/player", "--server",
                  server.folder(), "--headless", "--walk", "{line}"},
                 server.folder() + "/client.log");
    for (const std::string& step : stepsOf(stage, player, number)) {
        client.send(step);
        std::string answer;
        if (!client.receive(answer, 600) || answer != "ok") throw std::runtime_error(step + ": " + answer);
    }
    client.send("quit");
    client.wait();
    return endOf(server);
}

void print(const Stage& stage, size_t player, const std::vector<End>& ends) {
    End sum;
    std::string falls, felled;
    for (const End& end : ends) {
        sum.seconds += end.seconds, sum.won += end.won, sum.damage += end.damage, sum.specials += end.specials;
        falls += " " + std::to_string(end.fallen);
        felled += " " + std::to_string(end.felled);
    }
    const double count = double(ends.size());
    printf("%-14s level %2s  %-10s won %ld of %zu, %4.0f s, fallen%s, %5.0f damage taken, %.1f special attacks, "
           "felled%s%s%s\n",
           stage.name, setting("LEVEL", std::to_string(stage.level)).c_str(), players[player].name, long(sum.won),
           ends.size(), double(sum.seconds) / count, falls.c_str(), double(sum.damage) / count,
           double(sum.specials) / count, felled.c_str(), stage.wanted[player] ? "   wanted: " : "",
           stage.wanted[player] ? stage.wanted[player] : "");
    fflush(stdout);
}

template <const Stage& stage>
void weigh() {
    const size_t times = std::stoul(setting("TIMES", "6"));
    const std::string only = setting("PLAYER", "");
    std::vector<size_t> chosen;
    for (size_t i = 0; i < std::size(players); i++)
        if (only.empty() || only.find(players[i].name) != only.npos) chosen.push_back(i);
    const std::string atOnce = setting("JOBS", std::to_string(std::max(1u, std::thread::hardware_concurrency())));
    std::vector<End> ends[std::size(players)];
    std::mutex mutex;
    std::atomic<size_t> next = 0;
    std::vector<std::thread> sides;
    for (int i = std::stoi(atOnce); i > 0; i--)
        sides.emplace_back([&] {
            for (size_t number; (number = next++) < chosen.size() * times;) {
                const size_t player = chosen[number / times];
                try {
                    const End end = play(stage, players[player], int(number % times));
                    const std::lock_guard lock(mutex);
                    ends[player].push_back(end);
                    if (ends[player].size() == times) print(stage, player, ends[player]);
                } catch (const std::exception& error) {
                    fprintf(stderr, "%s, %s: %s\n", stage.name, players[player].name, error.what());
                }
            }
        });
    for (std::thread& side : sides) side.join();
}

const bench::Entry entries[] = {{"fights_stage_001", weigh<story1>},
                                {"fights_stage_002", weigh<story2>},
                                {"fights_stage_003", weigh<story3>},
                                {"fights_stage_003_later", weigh<story3Later>},
                                {"fights_stage_004", weigh<event>},
                                {"fights_stage_005", weigh<story5>},
                                {"fights_stage_006", weigh<story6>},
                                {"fights_stage_001_hard", weigh<hard1>},
                                {"fights_stage_002_hard", weigh<hard2>},
                                {"fights_stage_003_hard", weigh<hard3>},
                                {"fights_stage_005_hard", weigh<hard5>},
                                {"fights_stage_006_hard", weigh<hard6>},
                                {"fights_stage_007", weigh<story7>},
                                {"fights_stage_007_hard", weigh<hard7>},
                                {"fights_stage_101", weigh<room>},
                                {"fights_fro_stage_001", weigh<hunt>},
                                {"fights_fro_stage_003", weigh<lighthouse>},
                                {"fights_stage_festa", weigh<festa>},
                                {"fights_stage_festa_gold", weigh<golden>},
                                {"fights_stage_festa_close", weigh<closing>},
                                {"fights_stage_festa_shield", weigh<shields>},
                                {"fights_stage_festa_copy", weigh<copies>},
                                {"fights_stage_festa_giant", weigh<wader>},
                                {"fights_stage_event_nests", weigh<nests>},
                                {"fights_stage_event_dawn", weigh<dawn>}};

}
