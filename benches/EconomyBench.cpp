/*
 * Plays whole accounts against a local server and prints how they fare, instead of comparing
 * times. Each Player has a server and a device of its own and goes through the days by calling the
 * web API: presents, side jobs, stories, battles, upgrades, rewards, gacha. What a day brings is
 * gathered in a Day, a whole run in a Life. The bench runs several lives in parallel threads, and
 * print() shows the first one and checks the wishes against all of them.
 */
#include "base/File.h"
#include "base/Json.h"
#include "benches/Bench.h"
#include "tests/server/Device.h"
#include <algorithm>
#include <fstream>
#include <map>
#include <set>
#include <thread>

// Thirty days on the real server, of somebody who wins ten battles a day and of somebody who wins thirty: what she
// earns, how far it takes her, and when the last girl comes. ./bench economy; docs/quests.md tells what is wished for.
namespace {

using base::Value;
using std::string;

constexpr int Days = 30;
constexpr int Normal = 1, Hard = 2; // how a section is played
constexpr const char* Leader = "cbase_005_05";

// Reads a table from a path relative to the working directory, so the bench has to be started
// where content/ lies. The rows are found under the last part of the name:
// "gacha/Gacha3_Prize/prize_first" gives the key "prize_first". Without a slash rfind gives npos,
// and npos + 1 is 0, so the whole name is the key.
Value tableOf(const string& name) {
    std::ifstream file("content/tables/" + name + ".json");
    return base::readJson(string(std::istreambuf_iterator<char>(file), {}))[name.substr(name.rfind('/') + 1)];
}

// What the next levels cost, from the first one on.
std::vector<int64_t> costsOf(const string& table, const char* column) {
    const Value rows = tableOf(table);
    std::vector<int64_t> costs;
    // Rows are named "1", "2" and so on, and the first gap ends the list. Entry 0 is thus the
    // price of going from level 1 to level 2.
    for (int level = 1; const Value* row = rows.find(std::to_string(level)); ++level)
        costs.push_back((*row)[column].asInt64());
    return costs;
}

// Pays for one level after the other until the points run out. With costs of 100 and 200, 250
// points pay the first, the remaining 150 don't cover the second, and the level is 2. It can't
// rise above the number of costs plus one.
int levelFor(int64_t points, const std::vector<int64_t>& costs) {
    size_t level = 0;
    while (level < costs.size() && points >= costs[level]) points -= costs[level++];
    return int(level) + 1;
}

constexpr int Pieces = 12; // of gear: three girls wear four

struct Day {
    int64_t gold = 0, energy = 0, gems = 0, exp = 0; // earned on it
    int party = 1, atHome = 1, gear = 1;             // levels: of a ★4 who fights, of one who doesn't, of ★3 gear
    int64_t nextWeakest = 0;                         // what the next level of the weakest girl costs in the morning
    size_t girls = 0;
    double nextParty = 0,
           nextGear = 0; // how many such days the next level takes, of her and of the four that she wears
};
struct Life {
    // Indexed by the number of the day, from 1 on. Entry 0 stays unused.
    Day days[Days + 1];
    // Stays 0 if somebody is still missing at the end.
    int lastGirl = 0; // the day on which nobody was left to win
};

// Sections in the order of the story; its battles come back, hard ones as soon as she is up to them.
struct Battle {
    const char* section;
    int type, level, recommended;
};
// The order matters to Player::fight(): it plays the first suitable battle that hasn't been won
// yet, and once all are won, the last suitable one in this list. That is why the hard section_005
// stands at the end although section_006 asks for a higher level.
constexpr Battle battles[] = {
    {"section_001", 110, Normal, 1}, {"section_003", 110, Normal, 3}, {"section_005", 110, Normal, 5},
    {"section_004", 110, Normal, 7}, {"section_006", 110, Normal, 9}, {"section_010", 110, Normal, 11},
    {"section_001", 110, Hard, 8},   {"section_003", 110, Hard, 11},  {"section_004", 110, Hard, 12},
    {"section_006", 110, Hard, 15},  {"section_005", 110, Hard, 14}};

// One account with its server. The methods of a day share the purse (gold_, energy_, gems_) as it
// was last seen, and today_, into which the earnings are booked. The server holds the true state;
// what is kept here serves for measuring and for choosing the next step.
class Player {
public:
    explicit Player(int battlesADay) : server_(LocalServer::beside()), device_(server_), battlesADay_(battlesADay) {
        // Whoever can be drawn from one of the three gachas is wanted. It is a set, so a girl who
        // is in several of them counts once.
        for (const char* prizes : {"prize_first", "prize_member", "prize_star"})
            for (auto [number, prize] : tableOf("gacha/Gacha3_Prize/" + string(prizes)).asMap())
                if (prize["catalogId"].asText().starts_with("cbase_")) wanted_.emplace(prize["catalogId"].asText());
    }

    // Plays the days in a fixed order. Battles come before raise(), so their gold is spent on the
    // same day. Rewards come after it, so their gold and energy wait until tomorrow, but their
    // gems go into draw() at once.
    Life live() {
        begin();
        Life life;
        for (int number = 1; number <= Days; ++number) {
            Day& day = life.days[number];
            today_ = &day;
            // The first day runs on the clock as it stands. clock_ counts the days by which the
            // server has been moved ahead, and raise() and festa() calculate with it.
            if (number > 1) server_.command("clock +1d"), ++clock_;
            greet();
            workAside();
            read();
            for (int i = 0; i < battlesADay_; ++i) fight();
            raise();
            takeRewards();
            draw();
            day.party = levelFor(exp_, girlCosts_);
            // A measure and not the level of a real girl: it takes all energy so far as if it had
            // gone into a single one of four stars.
            day.atHome = levelFor(energyEver_, girlCosts_);
            day.gear = gearLevel_;
            day.girls = wanted_.size() - missing().size();
            // With a next level of 3,000 and 1,500 experience earned today this gives 2 days. The
            // max avoids a division by zero on a day without earnings.
            day.nextParty = double(girlCosts_[size_t(day.party - 1)]) / double(std::max<int64_t>(1, day.exp));
            day.nextGear =
                double(gearCosts_[size_t(day.gear - 1)] * Pieces / 3) / double(std::max<int64_t>(1, day.gold));
            if (!life.lastGirl && day.girls == wanted_.size()) life.lastGirl = number;
        }
        // Errors that the server only noted also make the run fail, even if each call got its
        // answer.
        if (!server_.errors().empty()) throw std::runtime_error(server_.errors().front());
        return life;
    }

private:
    // Throws if the call itself fails, that is, if the code isn't 0. A refusal by the rules of the
    // game comes back as a status within the result, and callers that care have to check it
    // themselves.
    Value call(const string& path, const Value& request = Value::map()) {
        const Device::Reply reply = device_.call("api/v2/" + path, request);
        if (reply.code != 0)
            throw std::runtime_error(path + " fails" +
                                     (server_.errors().empty() ? "" : ": " + server_.errors().back()));
        return reply.result;
    }
    Value property(const string& block) {
        Value::Map needs;
        // Asks for all properties that the schema knows, then hands out the one block.
        for (const string& name : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(name, true);
        return call("user/get_property", needs)[block.c_str()];
    }
    // Whom she still wishes for.
    std::set<string> missing() {
        std::set<string> girls = wanted_;
        const Value units = property("units");
        for (const Value& one : units.asList()) girls.erase(string(one["unit_id"].asText()));
        return girls;
    }

    // What has come since she last looked into her purse was earned today.
    void look() {
        const Value now = property("resource");
        const auto more = [&](const char* name, int64_t& owned) {
            // Takes the new amount as the base and gives only what was added. If the purse falls
            // from 500 to 300, the result is 0 and the next look counts from 300. Gains and
            // expenses between two looks cancel out, so look() has to be called before anything is
            // spent as well as after it.
            const int64_t before = std::exchange(owned, now[name].asInt64());
            return std::max<int64_t>(0, owned - before);
        };
        today_->gold += more("gold", gold_);
        const int64_t energy = more("energy", energy_);
        // Energy is also added up over all days, for the level of those who stay at home. What she
        // has at the start is part of that sum.
        today_->energy += energy, energyEver_ += energy;
        today_->gems += more("gem", gems_);
    }

    // A stranger at the end of her lessons, who draws her first ten until the best of them come. For the measure she
    // has gear of three stars for three girls.
    void begin() {
        std::ifstream file("content/server/tutorial.json");
        const Value lessons = base::readJson(string(std::istreambuf_iterator<char>(file), {}))["account"];
        std::vector<Value> tickets, units, weapons, equipments;
        for (int i = 1; i <= 10; ++i)
            tickets.push_back(
                Value::map({{"catalog_id", "ticket_001_01"}, {"expire_at", 4102444800}, {"number", i}, {"status", 0}}));
        for (const char* id : {"cbase_005_01", "cbase_006_01", "cbase_004_01"})
            units.push_back(lessons["units"][0].with("unit_id", id).with("costume_id", "none"));
        // Six weapons and six equipments make the twelve pieces. Their numbers 1 to 6 are what
        // raise() enhances later and what it never sells.
        for (int i = 1; i <= Pieces / 2; ++i) {
            weapons.push_back(lessons["weapons"][0].with("weapon_id", "fiw2_frost").with("weapon_number", i));
            equipments.push_back(
                lessons["equipments"][0].with("equipment_id", "leg2_pier").with("equipment_number", i));
        }
        const Value progress = lessons["tutorial_progress"].with("main_id", "main_viewGacha").with("main_step", 1700);
        server_.command("owns " + base::writeJson(lessons.with("tutorial_progress", progress)
                                                      .with("expiration_items", tickets)
                                                      .with("units", units)
                                                      .with("weapons", weapons)
                                                      .with("equipments", equipments)));
        device_.create();
        // look() needs a day to write into. What she owns at the start goes into before_, so that
        // it doesn't count as earned on day 1.
        today_ = &before_;
        look();

        const Value machine = tableOf("gacha/Gacha3_Machine/gch_first")["gch_first_m1"];
        // Here the weights of the machine serve as counts: how many prizes of each rarity may be
        // among those she draws.
        std::map<int64_t, int64_t> left{{2, machine["rarity2Weight"].asInt64()},
                                        {3, machine["rarity3Weight"].asInt64()},
                                        {4, machine["rarity4Weight"].asInt64()}};
        std::vector<Value> drawn;
        // Goes through the prizes twice, first for girls and then for the rest, so that girls take
        // the places of their rarity first. The count is lowered only for a prize of the kind
        // wanted in this pass, because && stops before it otherwise. A rarity that isn't in the
        // map starts at 0 and gives nothing.
        for (const bool isGirl : {true, false})
            for (auto [number, prize] : tableOf("gacha/Gacha3_Prize/prize_first").asMap())
                if (prize["catalogId"].asText().starts_with("cbase_") == isGirl &&
                    left[prize["rarity"].asInt64()]-- > 0)
                    drawn.push_back(prize["catalogId"]);
        if (call("tutorial/gacha_lot", Value::map({{"gacha_group_id", "gch_first"}, {"unit_ids", drawn}}))["status"]
                .asInt64() != 0)
            throw std::runtime_error("the server refuses the first ten");
        std::vector<Value> slots;
        for (const char* id : {Leader, "cbase_006_01", "cbase_004_01"}) slots.push_back(Value::map({{"unit_id", id}}));
        call("party/modify", Value::map({{"party_type", "normal"}, {"party_number", 0}, {"slots", slots}}));
    }

    void greet() {
        call("home/top");
        std::vector<Value> numbers;
        // Gathers the numbers of all presents that wait and takes them with a single call. The
        // list may be empty, and the call is made all the same.
        for (const Value& present : call("inbox/get_receivables")["receivables"].asList())
            numbers.push_back(present["number"]);
        call("inbox/receive", Value::map({{"numbers", numbers}}));
    }

    // The side jobs of yesterday are done, and others begin.
    void workAside() {
        call("arbeit/end_task");
        call("arbeit/inspect_project");
        call("arbeit/end_project");
        const Value projects = property("arbeit_projects");
        for (const Value& project : projects.asList()) {
            // Takes the first project that can still be started and leaves after it, so there is
            // at most one a day.
            if (project["amount"].asInt64() < 1) continue;
            const Value started =
                call("arbeit/start_project", Value::map({{"arbeit_project_id", project["arbeit_project_id"]}}));
            const Value units = property("units");
            std::vector<Value> elements;
            // elements.size() is the number of tasks staffed so far and serves as index into her
            // units: the first task gets unit 0, the second unit 1. Nobody is given two tasks this
            // way, but she needs at least as many units as there are tasks.
            for (const Value& task : started["arbeit_progress"]["tasks"].asList())
                elements.push_back(Value::map({{"task_work_id", task["task_work_id"]},
                                               {"arbeit_task_id", task["arbeit_task_id"]},
                                               {"unit_ids", Value::list({units[elements.size()]["unit_id"]})}}));
            call("arbeit/start_task", Value::map({{"arbeit_task_elements", elements}}));
            return;
        }
    }

    // All that has been opened: chapters, games on days off, and what the girls tell.
    void read() {
        for (const auto& [table, type] : {std::pair("quest/story_quest_section", 110),
                                          {"minigames/update_ev_sgl_quest_section", 120},
                                          {"festa/update_ev_sgl_quest_section", 120}})
            for (auto [id, section] : tableOf(table).asMap()) {
                // insert() gives false for a section that has been read before, so each is played
                // only once. Sections without a scenario never get into seen_.
                if (!section.contains("scenario") || !seen_.insert(id.string()).second) continue;
                const Value asked = Value::map({{"section_id", id.string()}, {"quest_type", type}});
                const Value begun = call("singlequest/start_scenario", asked);
                // A status other than 0 means that it isn't open yet. It is forgotten again, so
                // that she tries it on the following day. isOpen() relies on this as well, since
                // seen_ then holds only what was really read.
                if (begun["status"].asInt64() != 0)
                    seen_.erase(id.string());
                else
                    call("singlequest/end_scenario", asked.with("game_id", begun["detail"]["game_id"]));
            }
        constexpr int64_t New = 1;
        const Value episodes = call("scenario/get_list")["scenarios"]["actress"];
        for (const Value& episode : episodes.asList()) {
            if (episode["status"].asInt64() != New) continue;
            const Value asked = Value::map({{"scenario_id", episode["scenario_id"]}, {"type", 1}, {"unit_id", ""}});
            call("scenario/start_scenario", asked);
            call("scenario/end_scenario", asked);
        }
    }

    // --- battles

    void win(const string& path, const Value& quest) {
        // The logs list most values per slot of the party. This gives all three slots the same
        // value.
        const auto ofAll = [](const Value& value) {
            std::vector<Value> list;
            for (int slot = 0; slot < 3; ++slot) list.push_back(Value::map({{"slot", slot}, {"value", value}}));
            return Value(list);
        };
        // A plain victory, reported without being played: 45 enemies in 40 seconds, no damage and
        // full health. Missions that ask for a score or for hits get nothing from it, as those are
        // 0.
        Value logs =
            Value::map({{"area_clear_time", Value::list({40})},
                        {"defeat_enemy", Value::list({Value::map({{"enemyId", "enemy_001"}, {"value", 45}})})}});
        for (const char* name : {"stage_score", "taken_damage", "hit_number", "sp_skill_count", "active_skill_count",
                                 "attack_count", "hit_count", "defeat_count", "down_count"})
            logs = logs.with(name, ofAll(0));
        for (const char* name : {"broke_part", "sp_skill_finish", "active_skill_finish"})
            logs = logs.with(name, ofAll(true));
        for (const char* name : {"taken_bad_condition", "use_active_skill_from_gear"})
            logs = logs.with(name, ofAll(Value::list({})));
        logs = logs.with("remained_hp", ofAll(100));
        const Value begun = call(path + "/start_stage", quest.with("party_number", 0));
        if (begun["status"].asInt64() != 0) throw std::runtime_error("a battle can't begin: " + base::writeJson(quest));
        // The frontier ends a stage by its game_id alone, while a single quest has to be named
        // again. The id comes from start_stage, so a battle can't be ended without having begun.
        const Value ended = call(path + "/end_stage", (path == "frontier" ? Value::map() : quest)
                                                          .with("game_id", begun["detail"]["game_id"])
                                                          .with("is_win", true)
                                                          .with("defeats", Value::list({}))
                                                          .with("logs", logs));
        // Experience is taken from the answer, as look() doesn't see it. Gold and other gains show
        // up at the next look().
        const int64_t exp = ended["detail"]["basic_rewards"]["unit_exp"].asInt64();
        today_->exp += exp, exp_ += exp;
    }

    // The story first, then the way to the lighthouse, now and then the festa, and then what pays best.
    void fight() {
        const int level = levelFor(exp_, girlCosts_);
        const Battle* best = nullptr;
        for (const Battle& battle : battles) {
            // A battle is tried from one level below its recommendation: one for level 5 is open
            // to her at level 4.
            if (battle.recommended > level + 1 || !isOpen(battle)) continue;
            // insert() is true the first time only, so each battle is won once in the order of the
            // list. The set holds addresses, which works because battles is a constant array that
            // never moves.
            if (won_.insert(&battle).second) return fight(battle);
            best = &battle;
        }
        if (explore("fro_std_001", level)) return;
        // spare_ grows only on fights for which story and frontier have nothing left. The fifth,
        // tenth and so on go to the festa, and if there is none, to the best battle after all.
        if (++spare_ % 5 == 0 && festa()) return;
        // best is never null here: the first battle asks for level 1 and is always open, and it
        // was either fought above or noted as best.
        fight(*best);
    }
    bool isOpen(const Battle& battle) const { // this one follows a scene that opens some day
        return battle.section != std::string_view("section_010") || seen_.contains("section_009");
    }
    void fight(const Battle& battle) {
        win("singlequest", Value::map({{"section_id", battle.section}, {"quest_type", 110}, {"level", battle.level}}));
    }

    bool festa() {
        const Value top = call("home/top"), *festa = top.find("festa");
        constexpr int Round = 14, LastWithBattles = 12; // both festas last as long
        // Of 14 days only the last, when clock_ % 14 is 13, has no battles. That is the day with
        // number 14 in live(), then 28.
        if (!festa || clock_ % Round > LastWithBattles) return false;
        const bool isStreet = (*festa)["festa_id"].asText() == "festa_002";
        win("singlequest", Value::map({{"section_id", isStreet ? "section_event_002" : "section_event_001"},
                                       {"quest_type", 120},
                                       {"level", int(Normal)}}));
        if (!isStreet) call("festa/receive_rewards", Value::map({{"festa_id", (*festa)["festa_id"]}}));
        return true;
    }

    // Goes wherever a tap is enough, and fights where she is up to it. False where there is nothing to fight.
    bool explore(const char* id, int level) {
        constexpr int64_t Open = 40, Locked = 10;
        const Value frontier = Value::map({{"frontier_id", id}});
        // Asks for the map again as long as the last pass changed something, because taking a hex
        // can open others. It ends with the first battle, or with a pass in which the server
        // accepted nothing new.
        for (bool goesOn = true; goesOn;) {
            goesOn = false;
            const Value top = call("frontier/top", frontier);
            const Value rows = tableOf("frontier/Frontier_Hex/" + string(top["frontier"]["map_id"].asText()) + "_hex");
            for (const Value& hex : top["hexes"].asList()) {
                if (hex["status"].asInt64() != Open || hex.contains("time_release")) continue;
                const Value& row = rows[std::to_string(hex["hex_id"].asInt64())];
                const Value asked = frontier.with("hex_id", hex["hex_id"]);
                // A lock has to be released first. If the server refuses, for example because a
                // condition isn't met, the hex is left out in this pass.
                const Value* lock = hex.find("lock_status");
                if (lock && lock->asInt64() == Locked && call("frontier/release_hex", asked)["status"].asInt64() != 0)
                    continue;
                // Without a quest the hex is taken by a call alone. With one it needs a battle,
                // under the same rule of one level below the recommendation as in fight(). A hex
                // that is too hard is passed over, and the search goes on behind it.
                if (!row.contains("questId")) {
                    goesOn |= call("frontier/occupy_hex", asked)["status"].asInt64() == 0;
                } else if (row["recomLv"].asInt64() <= level + 1) {
                    win("frontier", asked);
                    return true;
                }
            }
            // Only when no hex could be taken and the map reports status 3 is the map closed. If
            // that is accepted, the loop goes on with whatever map the server names next.
            if (!goesOn && top["frontier"]["status"].asInt64() == 3)
                goesOn = call("frontier/achieve_map", frontier)["status"].asInt64() == 0;
        }
        return false;
    }

    // --- what becomes of it

    // Energy from the shop, then all gold into gear, and all energy into whoever stays at home.
    void raise() {
        // Books the gains of the battles before the shop takes something from the purse. The
        // second look below books the bought energy, which thus counts as earned on this day.
        look();
        for (const Value& offer : call("item/get_exchange_list")["groups"][0]["items"].asList())
            if (offer["catalog_id"].asText() == "energy")
                call("item/exchange", Value::map({{"group_id", "exg_supply"},
                                                  {"exchange_id", offer["exchange_id"]},
                                                  {"amount", offer["remain_count"]},
                                                  {"prev_exchange_called_at", time(nullptr) + clock_ * 86400}}));
        look();
        // gold_ isn't refreshed within the loop, so all twelve pieces get equal shares: of 1,000
        // gold each gets 83, and 4 stay behind. As all are fed alike, the level of the last one
        // stands for all of them.
        for (int i = 1; i <= Pieces / 2; ++i)
            for (const char* kind : {"weapon", "equipment"}) {
                const Value request = Value::map({{string(kind) + "_number", i}, {"gold", gold_ / Pieces}});
                gearLevel_ = int(call("armament/enhance", request)["after"][kind]["level"].asInt64());
            }
        // Noted before any energy is spent, because the wish in print() compares this price with
        // the energy of the same day.
        today_->nextWeakest = weakest().second;
        // energy_ stays the same in both rounds, so each gives half of it. weakest() is asked
        // anew, and the second half may go to somebody else if the first has overtaken her. An odd
        // point is left over.
        for (int half = 2; half > 0; --half)
            call("unit/enhance", Value::map({{"unit_id", weakest().first}, {"energy", energy_ / 2}}));
        const Value weapons = property("weapons"), &newest = weapons[weapons.size() - 1];
        // Numbers 1 to 6 belong to the gear that is measured and must be kept. Only a weapon that
        // came later is sold.
        if (newest["weapon_number"].asInt64() > Pieces / 2)
            call("armament/sell", Value::map({{"weapon_numbers", Value::list({newest["weapon_number"]})},
                                              {"equipment_numbers", Value::list({})},
                                              {"catalog_ids", Value::list({})}}));
        // Takes what is left as the new base, so that the rewards that follow are counted in full.
        look();
    }

    // Who has the cheapest next level, and what it costs.
    std::pair<string, int64_t> weakest() {
        std::pair<string, int64_t> found{"", std::numeric_limits<int64_t>::max()};
        const Value units = property("units");
        for (const Value& one : units.asList()) {
            const string id(one["unit_id"].asText());
            // The stars choose the table and the level chooses the row, both counted from 1, hence
            // the - 1. A girl of three stars at level 5 needs entry 4 of the third table. at()
            // throws for one who has no next level.
            const auto& costs = costsByStars_.at(size_t(catalog_[id]["rare"].asInt64()) - 1);
            const int64_t cost = costs.at(size_t(one["level"].asInt64()) - 1);
            if (cost < found.second) found = {id, cost};
        }
        return found;
    }

    void takeRewards() {
        constexpr int64_t Achieved = 1;
        // Both kinds of missions work alike, but they name their key and the list of keys
        // differently. Only those achieved and not yet rewarded are handed in, all with one call.
        const auto take = [&](const string& kind, const char* key, const char* names) {
            std::vector<Value> done;
            for (const Value& mission : call(kind + "/get_missions")["missions"].asList())
                if (mission["reward_status"].asInt64() == Achieved) done.push_back(mission[key]);
            call(kind + "/end_missions", Value::map({{names, done}}));
        };
        take("dailymission", "mission_number", "mission_numbers");
        take("achievement", "mission_id", "mission_ids");
        look();
    }

    // She keeps no gem: whatever gacha has somebody for her gets them at once.
    void draw() {
        for (bool goesOn = true; goesOn;) {
            const std::set<string> girls = missing();
            // The star gacha is worth it only as long as it has a girl whom she lacks. The set is
            // built anew in each round, since the last draw may have brought her.
            const bool isForStar =
                std::ranges::any_of(tableOf("gacha/Gacha3_Prize/prize_star").asMap(), [&](const auto& prize) {
                    return girls.contains(string(prize.value["catalogId"].asText()));
                });
            // The member gacha is tried when the star one has nobody for her or refuses. The loop
            // ends when that is refused too, which happens once the gems no longer suffice.
            goesOn = (isForStar && lot("gch_star")) || lot("gch_member");
        }
        look();
    }

    bool lot(const char* gacha) {
        const Value request = Value::map({{"gacha_group_id", gacha}, {"lot_case", "bulk"}, {"cost_case", "gem"}});
        return call("gacha3/lot", request)["status"].asInt64() == 0;
    }

    // The device is made from the server, so the server has to be declared before it.
    LocalServer server_;
    Device device_;
    const int battlesADay_;
    std::set<string> wanted_, seen_; // girls; what she has read
    std::set<const Battle*> won_;
    // today_ points into the Life that live() is filling, or to before_ until the first day
    // begins. It has to be set before look() or win() is called.
    Day before_, *today_ = nullptr;
    int64_t gold_ = 0, energy_ = 0, gems_ = 0, energyEver_ = 0, exp_ = 0, clock_ = 0;
    int gearLevel_ = 1, spare_ = 0;
    const Value catalog_ = base::readJson(base::readFile(LocalServer::world() / "tables/catalog.json").value());
    // Index 0 holds the costs for one star and index 3 those for four, as weakest() expects.
    const std::vector<std::vector<int64_t>> costsByStars_{
        costsOf("chara_exp_rarity_1", "exp"), costsOf("chara_exp_rarity_2", "exp"),
        costsOf("chara_exp_rarity_3", "exp"), costsOf("chara_exp_rarity_4", "exp")};
    const std::vector<int64_t> girlCosts_ = costsOf("chara_exp_rarity_4", "exp"),
                               gearCosts_ = costsOf("equipment_cost_rarity_3", "cost");
};

// --- the table, and what is wished for

void print(int battlesADay, const std::vector<Life>& lives) {
    printf("%d battles a day\n  day    gold  energy  gems   party  at home  gear   girls   next level: party  gear\n",
           battlesADay);
    // The table shows a single life, as the others differ only by luck. The day of the last girl
    // is printed for each of them.
    const Life& first = lives.front();
    for (const int number : {1, 7, 14, 21, 30}) {
        const Day& day = first.days[number];
        printf("  %3d %7ld %7ld %5ld   %5d  %7d  %4d   %5zu   %11.1f days  %.1f days\n", number, long(day.gold),
               long(day.energy), long(day.gems), day.party, day.atHome, day.gear, day.girls, day.nextParty,
               day.nextGear);
    }
    printf("  the last girl came on day");
    for (const Life& life : lives) printf(" %d", life.lastGirl);
    // True only if the test holds on every day of every life, so one bad day is enough to turn a
    // wish into NO.
    const auto always = [&](auto test) {
        return std::ranges::all_of(lives, [&](const Life& life) {
            for (int number = 1; number <= Days; ++number)
                if (!test(life.days[number], number)) return false;
            return true;
        });
    };
    const std::pair<const char*, bool> wishes[] = {
        {"who fights is at level 10 in the first days, and who stays at home within five of her",
         always([](const Day& day, int number) {
             // Days 1 to 3 are left out of this test. From day 4 on, a fighter at level 12 needs
             // those at home to be at level 7 or above.
             return (number < 4 || day.party >= 10) && (number < 4 || day.atHome >= day.party - 5);
         })},
        {"each day's energy is enough for a level of her weakest girl",
         always([](const Day& day, int) { return day.energy >= day.nextWeakest; })},
        {"the last girl comes in the third week or the fourth",
         std::ranges::all_of(lives, [](const Life& life) { return life.lastGirl > 14 && life.lastGirl <= 28; })},
        {"the next level of a fighter and of her gear is at most three days away",
         always([](const Day& day, int) { return day.nextParty <= 3 && day.nextGear <= 3; })}};
    printf("\n");
    for (const auto& [wish, isFulfilled] : wishes) printf("  %s  %s\n", isFulfilled ? "yes" : "NO ", wish);
    fflush(stdout);
}

}

// TIMES=8 ./bench economy lets more of them live.
BENCH(economy) {
    const char* times = getenv("TIMES");
    const size_t count = times ? std::stoul(times) : 3;
    for (const int battlesADay : {10, 30}) {
        // All lives exist before the first thread starts, and the vector doesn't grow afterwards,
        // so each thread can write to its own element by reference.
        std::vector<Life> lives(count);
        std::vector<std::thread> players;
        for (Life& life : lives)
            players.emplace_back([&life, battlesADay] {
                // An exception that leaves a thread ends the whole program. Caught here, it is
                // reported and its Life keeps the initial values, with which the wishes are not
                // fulfilled.
                try {
                    life = Player(battlesADay).live();
                } catch (const std::exception& error) {
                    fprintf(stderr, "economy: %s\n", error.what());
                }
            });
        // The lives may be read only after all threads are done.
        for (std::thread& player : players) player.join();
        print(battlesADay, lives);
    }
}
