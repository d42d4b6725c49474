#include "base/Json.h"
#include "benches/Bench.h"
#include "launcher/LocalServer.h"
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>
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

// Who fights, and what each wears: blade, gun, arm, leg.
struct Girl {
    const char* id;
    const char* pieces[4] = {};
};
struct Party {
    const char* name;
    bool raisesAll; // else arms and legs stay at level 1
    Girl girls[3];
};
constexpr Party parties[] = {
    {"lessons", // a stranger after them
     false,
     {{"cbase_005_01", {"fiw2_calm", "shw2_roof", "arm2_wind", "leg2_run"}}, {"cbase_006_01"}, {"cbase_007_01"}}},
    {"hours", // two hours later, dressed by 「全員におすすめ装備」
     true,
     {{"cbase_005_01", {"fiw2_ember", "shw2_roof", "arm2_antenna", "leg2_run"}},
      {"cbase_004_01", {"fiw2_star", "shw2_shadow", "arm2_storm", "leg2_pier"}},
      {"cbase_007_05", {"fiw2_frost", "shw2_twins", "arm2_storm"}}}},
    {"weeks", // three weeks later
     true,
     {{"cbase_005_05", {"fiw2_dawn", "shw2_shadow", "arm2_tower", "leg2_wing"}},
      {"cbase_006_04", {"fiw2_comet", "shw2_meteor", "arm2_dust", "leg2_dust"}},
      {"cbase_007_05", {"fiw2_frost", "shw2_twins", "arm2_storm", "leg2_pier"}}}}};

struct Stage {
    const char* name;
    const char* way; // the developers' button at home that begins it
    int level;       // of the girls
    const char* wanted[std::size(players)];
    const char* party = "lessons"; // for whom it is meant
    int gear = level;              // the level of what they wear
    struct {
        const char* map;
        int hex; // that she comes from
    } frontier = {};
};
constexpr Stage story1{"stage_001", "Battle", 1, {"", "won", "nobody falls", "won"}};
constexpr Stage story2{"stage_002", "Pier", 3, {"", "won", "nobody falls", "won"}};
constexpr Stage story3{"stage_003", "Giant", 5, {"mostly lost", "won, one falls", "nobody falls", ""}};
constexpr Stage story3Later{"stage_003", "Giant", 7, {"", "won", "nobody falls", "won"}};
constexpr Stage hard3{
    "stage_003_hard", "Hard giant", 14, {"lost", "mostly won, two fall", "won", "", "two fall"}, "hours", 8};
constexpr Stage event{"stage_004", "Hold out", 4, {"", "won", "nobody falls", "won"}};
constexpr Stage story5{"stage_005", "Stars", 7, {"lost", "won", "nobody falls", "won"}};
constexpr Stage story6{"stage_006", "Noise", 9, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage story7{"stage_007", "Tide", 11, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage hard1{"stage_001_hard", "Hard battle", 8, {"lost", "mostly won, two fall", "won", ""}, "hours", 8};
constexpr Stage hard2{"stage_002_hard", "Hard pier", 11, {"lost", "mostly won, two fall", "won", ""}, "hours", 8};
constexpr Stage hard5{"stage_005_hard", "Hard stars", 12, {"lost", "mostly won, two fall", "won", ""}, "hours", 8};
constexpr Stage hard6{"stage_006_hard", "Hard noise", 15, {"lost", "mostly won, two fall", "won", ""}, "hours", 8};
constexpr Stage hard7{"stage_007_hard", "Hard tide", 16, {"lost", "mostly won, two fall", "won", ""}, "hours", 8};
constexpr Stage hunt{"fro_stage_001", "Hunt", 6, {"", "won", "nobody falls", "won"}};
constexpr Stage lighthouse{"fro_stage_007", "Lighthouse", 10, {"lost", "won, two fall", "nobody falls", ""}};
constexpr Stage festa{"stage_festa", "Stalls", 5, {"", "won", "nobody falls", "won"}};
constexpr Stage golden{"stage_festa_gold", "Golden embers", 6, {"", "won", "nobody falls", ""}};
constexpr Stage closing{"stage_festa_close", "Closing time", 7, {"", "won", "nobody falls", ""}};
constexpr Stage shields{"stage_festa_shield", "Shields", 8, {"", "won, one falls", "nobody falls", ""}};
constexpr Stage copies{"stage_festa_copy", "Two copies", 10, {"lost", "now and then lost", "nobody falls", ""}};
constexpr Stage wader{"stage_festa_giant", "Wader", 13, {"lost", "won, one falls", "nobody falls", ""}};
constexpr Stage nests{"stage_event_nests", "Two nests", 26, {"lost", "won, one falls", "won", ""}, "weeks", 16};
constexpr Stage dawn{"stage_event_dawn", "Until dawn", 26, {"lost", "now and then lost", "won", ""}, "weeks", 16};
constexpr Stage shoals{"fro_map_002-2", "Shoals", 24, {"", "won", "", ""}, "weeks", 16, {"fro_map_002", 1}};
constexpr Stage horizon{"fro_map_002-6",   "Horizon", 26, {"", "won, one falls", "won", ""}, "weeks", 16,
                        {"fro_map_002", 3}};
constexpr Stage tunnel{"fro_map_102-4", "Tunnel", 24, {"", "won", "", ""}, "weeks", 16, {"fro_map_102", 3}};
constexpr Stage crossing{"fro_map_102-7", "Crossing", 24, {"", "won", "", ""}, "weeks", 16, {"fro_map_102", 6}};
constexpr Stage yard{"fro_map_102-9", "Yard", 26, {"", "won, one falls", "won", ""}, "weeks", 16, {"fro_map_102", 4}};
constexpr Stage room{"stage_101", "Room's giant", 5, {}};

struct End {
    int64_t seconds = 0; // of game time, without what comes before and after the fight
    int64_t won = 0, fallen = 0, damage = 0, specials = 0, felled = 0; // felled: enemies
};

// LEVEL=8 GIRL=cbase_004_01 TIMES=10 PLAYER=skilled JOBS=2 ./bench fights-stage-001 weighs it otherwise, and so do
// PARTY=hours and GEAR=8.
std::string setting(const char* name, const std::string& otherwise) {
    const char* value = getenv(name);
    return value ? value : otherwise;
}

Value readFile(const std::string& path) {
    std::ifstream file(path);
    return base::readJson(std::string(std::istreambuf_iterator<char>(file), {}));
}

// A row of a table that lies in several files.
Value rowOf(const std::string& table, const std::string& id) {
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/tables"))
        if (file.path().filename() == table + ".json")
            if (const Value rows = readFile(file.path())[table]; rows.contains(id)) return rows[id];
    throw std::runtime_error(table + " has no " + id);
}

const Party& partyOf(const Stage& stage) {
    const std::string name = setting("PARTY", stage.party);
    for (const Party& party : parties)
        if (party.name == name) return party;
    throw std::runtime_error("there is no party " + name);
}

int levelFor(const Stage& stage) { return std::stoi(setting("LEVEL", std::to_string(stage.level))); }
// After her lessons she raises her weapons with the girls.
int64_t gearFor(const Stage& stage) {
    const int otherwise = partyOf(stage).raisesAll ? stage.gear : levelFor(stage);
    return std::stoll(setting("GEAR", std::to_string(otherwise)));
}

// What the account has, for a battle of this stage. Who is in front changes places with Ako, clothes and all.
std::string ownedFor(const Stage& stage) {
    constexpr const char* places[] = {"combat_weapon_number", "shooting_weapon_number", "arm_number", "leg_number"};
    const Value lessons = readFile("content/server/tutorial.json")["account"];
    const Party& party = partyOf(stage);
    const std::string ako = party.girls[0].id, front = setting("GIRL", ako);
    std::vector<Value> units, slots, weapons, equipments;
    for (const Girl& girl : party.girls) {
        std::string series; // of a piece of another one she lays the rest down
        const std::string id = girl.id == ako ? front : girl.id == front ? ako : girl.id;
        Value unit = lessons["units"][0].with("unit_id", id).with("costume_id", "none").with("level", levelFor(stage));
        for (size_t i = 0; i < std::size(places) && girl.pieces[i]; i++) {
            const bool isWeapon = i < 2;
            const std::string kind = isWeapon ? "weapon" : "equipment";
            const Value row = rowOf(kind + "_base", girl.pieces[i]);
            if (i > 0 && row["armaSeriesId"].asText() != series)
                throw std::runtime_error(std::string(girl.pieces[i]) + " isn't of the series " + series);
            series = row["armaSeriesId"].asText();
            const int64_t level = isWeapon || party.raisesAll ? std::min(gearFor(stage), row["maxLv"].asInt64()) : 1;
            std::vector<Value> skills;
            for (const Value& opensAt : row["passiveSkillsOpenLevel"].asList())
                if (opensAt.asInt64() <= level) skills.push_back(row["passiveSkills"][skills.size()]);
            std::vector<Value>& owned = isWeapon ? weapons : equipments;
            const auto number = int64_t(owned.size()) + 1;
            owned.push_back(lessons[kind + "s"][0]
                                .with(kind + "_id", girl.pieces[i])
                                .with(kind + "_number", number)
                                .with("level", level)
                                .with("passive_skills", skills)
                                .with("equipped_unit_id", id));
            unit = unit.with(places[i], number);
        }
        units.push_back(unit);
        slots.push_back(Value::map({{"unit_id", id}}));
    }
    std::vector<Value> usual = readFile("content/server/newcomer.json")["parties"]["any"].asList();
    usual[0] = usual[0].with("slots", slots);
    Value owned = Value::map({{"units", units},
                              {"weapons", weapons},
                              {"equipments", equipments},
                              {"parties", Value::map({{"any", usual}})}});
    // The buttons play all maps in one frontier, which asks for the place of those that aren't its own.
    if (const auto& [map, hex] = stage.frontier; map)
        owned =
            owned.with("frontiers", Value::map({{"fro_std_001", Value::map({{"map", map},
                                                                            {"place", 1},
                                                                            {"cleared", Value::list({hex})},
                                                                            {"released", Value::list({})},
                                                                            {"keys", std::vector<Value>(6, Value(0))},
                                                                            {"hours", Value::map()}})}}));
    return base::writeJson(owned);
}

// What the client has told the server.
End endOf(const LocalServer& server) {
    for (const std::string& line : server.requests()) {
        const size_t at = line.find("/end_stage {");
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
        "until Pages_Frame_HomeTop_MainPage tap OK \"いいえ\" Agreement \"始める\" \"タッチしてスタート\"",
        "tap \"" + std::string(stage.way) + "\"",
        "wait Auto-pilot",
        "wait \"ろ！\"", // the rule
        "gone \"ろ！\"",
        "pause " + std::to_string(number * 0.11)};
    if (!player.step) steps.emplace_back("tap Auto-pilot");
    steps.push_back("until Pages_Frame_StageResult_BootupPage " +
                    (player.step ? player.step + std::string(" ") + player.where : "tap") +
                    " \"はい\" \"あきらめる\" \"次へ\"");
    return steps;
}

End play(const Stage& stage, const Player& player, int number) {
    LocalServer server = LocalServer::beside();
    server.command("owns " + ownedFor(stage));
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
    printf("%-14s level %2d, gear %2ld  %-10s won %ld of %zu, %4.0f s, fallen%s, %5.0f damage taken, %.1f special "
           "attacks, felled%s%s%s\n",
           stage.name, levelFor(stage), long(gearFor(stage)), players[player].name, long(sum.won), ends.size(),
           double(sum.seconds) / count, falls.c_str(), double(sum.damage) / count, double(sum.specials) / count,
           felled.c_str(), stage.wanted[player] ? "   wanted: " : "", stage.wanted[player] ? stage.wanted[player] : "");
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
    size_t done[std::size(players)] = {};
    std::mutex mutex;
    std::atomic<size_t> next = 0;
    std::vector<std::thread> sides;
    for (int i = std::stoi(atOnce); i > 0; i--)
        sides.emplace_back([&] {
            for (size_t number; (number = next++) < chosen.size() * times;) {
                const size_t player = chosen[number / times];
                std::optional<End> end;
                try {
                    end = play(stage, players[player], int(number % times));
                } catch (const std::exception& error) {
                    fprintf(stderr, "%s, %s, battle %zu: %s\n", stage.name, players[player].name, number % times + 1,
                            error.what());
                }
                const std::lock_guard lock(mutex);
                if (end) ends[player].push_back(*end);
                if (++done[player] == times && !ends[player].empty()) print(stage, player, ends[player]);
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
                                {"fights_fro_map_002_hex_2", weigh<shoals>},
                                {"fights_fro_map_002_hex_6", weigh<horizon>},
                                {"fights_fro_map_102_hex_4", weigh<tunnel>},
                                {"fights_fro_map_102_hex_7", weigh<crossing>},
                                {"fights_fro_map_102_hex_9", weigh<yard>},
                                {"fights_stage_festa", weigh<festa>},
                                {"fights_stage_festa_gold", weigh<golden>},
                                {"fights_stage_festa_close", weigh<closing>},
                                {"fights_stage_festa_shield", weigh<shields>},
                                {"fights_stage_festa_copy", weigh<copies>},
                                {"fights_stage_festa_giant", weigh<wader>},
                                {"fights_stage_event_nests", weigh<nests>},
                                {"fights_stage_event_dawn", weigh<dawn>}};

}
