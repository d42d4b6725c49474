// Daily missions and achievements: what the player has done, and what she gets for it. The tables say what is asked.
#include "server/Clock.h"
#include "server/Goods.h"
#include "server/Missions.h"
#include "server/Tables.h"
#include <algorithm>
#include <set>

namespace server {

using base::Value;

namespace {

constexpr int NotAchieved = 0, Achieved = 1, Received = 2; // what "reward_status" says
constexpr int64_t Whole = 1000;
const Value none = Value::list({});

Value listOr(const Value& block) { return block.isNull() ? none : block; }
int64_t rateOf(int64_t done, int64_t goal) { return goal > 0 ? std::min(Whole, done * Whole / goal) : Whole; }

// What stands before and behind rewards.
Value stateOf(const Call& call) {
    return Value::map({{"max_resource", call.block("max_resource")},
                       {"profile", call.block("profile")},
                       {"resource", call.block("resource")}});
}

enum Factor { OfDay = 100, ForEver = 200 }; // why gacha points came

// All rewards of a mission, each with what tells whose it is. False where one of them can't be given: then there is
// none.
bool reward(Goods& goods, const Value& mission, Factor factor, const char* key, const Value& id,
            std::vector<Value>& received) {
    const Value given = goods.part("the reward of a mission", [&] {
        std::vector<Value> all;
        const Value &ids = mission["rewardCatalogIds"], &amounts = mission["rewardAmounts"];
        for (size_t i = 0; i < std::min(ids.size(), amounts.size()); i++) {
            const Goods::Good good{std::string(ids[i].asText()), amounts[i].asInt64()};
            all.push_back(goods.give(good).with(key, id));
            if (good.id == "gacha_point") goods.addFactor(factor, good.amount);
        }
        return all;
    });
    if (given.isNull()) return false;
    received.insert(received.end(), given.asList().begin(), given.asList().end());
    return true;
}

// --- of a day

// Received ones are kept by their numbers, which begin with the day.
constexpr int64_t MostOfDay = 100;

Value dailyMission(const Call& call, const std::string& id, const Value& mission, int64_t number) {
    const int64_t day = number / MostOfDay;
    const int64_t rate = rateOf(Missions::today(call, id), Tables::number(mission, "value2", 1));
    const bool isReceived = contains(listOr(call.block("missions_received")), number);
    return Value::map({{"mission_id", id},
                       {"mission_number", number},
                       {"start_at", Clock::midnight(day)},
                       {"end_at", Clock::midnight(day + 1)},
                       {"progression_rate", rate},
                       {"reward_status", isReceived      ? Received
                                         : rate == Whole ? Achieved
                                                         : NotAchieved}});
}

std::vector<Value> dailyMissions(const Call& call) {
    const int64_t first = Missions::day(call) * MostOfDay;
    std::vector<Value> missions;
    for (auto [id, mission] : Tables::rows("daily_mission").asMap())
        missions.push_back(dailyMission(call, id.string(), mission, first + int64_t(missions.size())));
    return missions;
}

Value getDaily(Call& call) { return Value::map({{"missions", dailyMissions(call)}}); }

Value endDaily(Call& call) {
    const Value before = stateOf(call);
    Goods goods(call);
    std::vector<Value> received, failed;
    const std::vector<Value> missions = dailyMissions(call);
    const Value wanted = listOr(call.request["mission_numbers"]), known = listOr(call.block("missions_received"));
    std::vector<Value> done(known.asList().begin(), known.asList().end());
    const int64_t first = Missions::day(call) * MostOfDay;
    std::erase_if(done, [=](const Value& number) { return number.asInt64() < first; }); // of other days
    for (const Value& number : wanted.asList()) {
        const auto mission =
            std::ranges::find_if(missions, [&](const Value& m) { return Value::alike(m["mission_number"], number); });
        const bool isOpen =
            mission != missions.end() && (*mission)["reward_status"].asInt64() == Achieved && !contains(done, number);
        if (isOpen && reward(goods, *Tables::row("daily_mission", (*mission)["mission_id"].asText()), OfDay,
                             "mission_number", number, received))
            done.push_back(number);
        else
            failed.push_back(Value::map({{"mission_number", number}, {"reason", 1}}));
    }
    call.setBlock("missions_received", done);
    return Value::map({{"before", before},
                       {"after", stateOf(call)},
                       {"failed_rewards", failed},
                       {"received_rewards", received},
                       {"inventory", goods.inventory()}});
}

// --- for ever

// Of each category those that were received, and the next one.
std::vector<Value> achievements(const Call& call) {
    const Value received = listOr(call.block("achievements_received"));
    std::vector<Value> shown;
    std::set<int64_t> open;
    for (auto [id, mission] : Tables::rows("achievement_mission").asMap()) {
        const int64_t category = Tables::number(mission, "category"),
                      done = Missions::ever(call, std::to_string(category)),
                      goal = Tables::number(mission, "value1", 1), rate = rateOf(done, goal);
        const bool isReceived = contains(received, id.string());
        if (!isReceived && !open.insert(category).second) continue;
        shown.push_back(Value::map({{"mission_id", id.string()},
                                    {"progression_rate", rate},
                                    {"progression_value", std::min(done, goal)},
                                    {"reward_status", isReceived      ? Received
                                                      : rate == Whole ? Achieved
                                                                      : NotAchieved}}));
    }
    return shown;
}

Value getAchievements(Call& call) { return Value::map({{"missions", achievements(call)}}); }

Value endAchievements(Call& call) {
    const Value before = stateOf(call);
    Goods goods(call);
    std::vector<Value> received, rewards;
    for (const Value& wanted : listOr(call.request["mission_ids"]).asList()) {
        const std::vector<Value> open = achievements(call); // one may open the next
        const auto mission =
            std::ranges::find_if(open, [&](const Value& m) { return Value::alike(m["mission_id"], wanted); });
        if (mission == open.end() || (*mission)["reward_status"].asInt64() != Achieved) continue;
        const Value& row = *Tables::row("achievement_mission", wanted.asText());
        if (!reward(goods, row, ForEver, "mission_id", wanted, received)) continue;
        const Value known = listOr(call.block("achievements_received"));
        std::vector<Value> done(known.asList().begin(), known.asList().end());
        done.push_back(wanted);
        call.setBlock("achievements_received", done);
        Value told = Value::map({{"mission_id", wanted}, {"user_exp", 0}});
        for (const char* resource : {"energy", "gem", "gold"}) {
            int64_t amount = 0;
            const Value &ids = row["rewardCatalogIds"], &amounts = row["rewardAmounts"];
            for (size_t i = 0; i < std::min(ids.size(), amounts.size()); i++)
                if (ids[i].asText() == resource) amount += amounts[i].asInt64();
            told = told.with(resource, amount);
        }
        rewards.push_back(told);
    }
    return Value::map({{"before", before},
                       {"after", stateOf(call)},
                       {"inventory", goods.inventory()},
                       {"missions", achievements(call)},
                       {"received_rewards", received},
                       {"rewards", rewards}});
}

const Endpoints endpoints{{"api/v2/dailymission/get_missions", getDaily},
                          {"api/v2/dailymission/end_missions", endDaily},
                          {"api/v2/achievement/get_missions", getAchievements},
                          {"api/v2/achievement/end_missions", endAchievements}};

}

// How many rewards wait, for home's badge.
int64_t Missions::waiting(const Call& call) {
    int64_t count = 0;
    for (const std::vector<Value>& missions : {dailyMissions(call), achievements(call)})
        for (const Value& mission : missions) count += mission["reward_status"].asInt64() == Achieved;
    return count;
}

}
