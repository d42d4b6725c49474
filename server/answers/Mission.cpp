// Daily missions and achievements: what the player has done, and what she gets for it. The tables say what is asked.
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Missions.h"
#include "server/rules/Upkeep.h"
#include <algorithm>
#include <set>

namespace server {

using base::Value;

namespace {

constexpr int NotAchieved = 0, Achieved = 1, Received = 2; // what "reward_status" says
// Progress is told in thousandths, and exactly this much means that the goal is reached.
constexpr int64_t Whole = 1000;
const Value none = Value::list({});

// A block or request field that isn't there becomes an empty list, so that callers can loop over
// it without asking.
Value listOr(const Value& block) { return block.isNull() ? none : block; }
// The division rounds down, so Whole comes only with the goal itself: 2 of 3 gives 666. More than
// the goal is cut to Whole, and a goal of 0 counts as reached instead of being divided by.
int64_t rateOf(int64_t done, int64_t goal) { return goal > 0 ? std::min(Whole, done * Whole / goal) : Whole; }

// What stands before and behind rewards.
Value stateOf(const Call& call) {
    return Value::map({{"max_resource", call.block("max_resource")},
                       {"profile", blockOfToday(call, "profile")},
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
        // Ids and amounts belong together by position. What one list has beyond the other is left
        // out: two ids with one amount give only the first.
        for (size_t i = 0; i < std::min(ids.size(), amounts.size()); i++) {
            const Goods::Good good{std::string(ids[i].asText()), amounts[i].asInt64()};
            all.push_back(goods.give(good).with(key, id));
            if (good.id == "gacha_point") goods.addFactor(factor, good.amount);
        }
        return all;
    });
    // Nothing is added to received here, and the callers must not note the mission as received, so
    // that it can be asked for again.
    if (given.isNull()) return false;
    received.insert(received.end(), given.asList().begin(), given.asList().end());
    return true;
}

// --- of a day

constexpr int64_t MostOfDay = 100; // a mission's number is the day and its place

// {"day": 20815, "ids": ["daily_clear"]}. Accounts from before have a list of numbers.
std::vector<Value> receivedToday(const Call& call) {
    const Value known = call.block("missions_received");
    const int64_t day = Missions::day(call);
    std::vector<Value> ids;
    if (known.isMap()) {
        // A note from another day counts as empty. That is how the missions open again each day,
        // without anything being cleared.
        if (known["day"].asInt64() == day) ids.assign(known["ids"].asList().begin(), known["ids"].asList().end());
        return ids;
    }
    // Turns the old numbers into ids by walking the table in the order dailyMissions numbers it.
    // On day 20815 the first mission is 2081500 and the third 2081502, so the count goes up for
    // each row, received or not.
    int64_t number = day * MostOfDay;
    for (auto [id, mission] : Tables::rows("daily_mission").asMap())
        if (contains(listOr(known), number++)) ids.emplace_back(id.string());
    return ids;
}

Value dailyMission(const Call& call, const std::string& id, const Value& mission, int64_t number, bool isReceived) {
    // Undoes the numbering: 2081502 / 100 is day 20815. This holds while a day has at most a
    // hundred missions.
    const int64_t day = number / MostOfDay;
    const int64_t rate = rateOf(Missions::today(call, id), Tables::number(mission, "value2", 1));
    // Received goes before the rate, so a mission that was paid out doesn't show as Achieved
    // again.
    return Value::map({{"mission_id", id},
                       {"mission_number", number},
                       {"start_at", Clock::midnight(day)},
                       {"end_at", Clock::midnight(day + 1)},
                       {"progression_rate", rate},
                       {"reward_status", isReceived      ? Received
                                         : rate == Whole ? Achieved
                                                         : NotAchieved}});
}

// The number follows from the place in the table, as the size of the list before the mission is
// added. A row put in between shifts the numbers behind it, which is why receipts are kept by id.
std::vector<Value> dailyMissions(const Call& call) {
    const int64_t first = Missions::day(call) * MostOfDay;
    const Value received = receivedToday(call);
    std::vector<Value> missions;
    for (auto [id, mission] : Tables::rows("daily_mission").asMap())
        missions.push_back(dailyMission(call, id.string(), mission, first + int64_t(missions.size()),
                                        contains(received, id.string())));
    return missions;
}

Value getDaily(Call& call) { return Value::map({{"missions", dailyMissions(call)}}); }

Value endDaily(Call& call) {
    // Taken before any reward is given, or "before" would already contain it.
    const Value before = stateOf(call);
    Goods goods(call);
    std::vector<Value> received, failed;
    const std::vector<Value> missions = dailyMissions(call);
    std::vector<Value> done = receivedToday(call);
    for (const Value& number : listOr(call.request["mission_numbers"]).asList()) {
        const auto mission =
            std::ranges::find_if(missions, [&](const Value& m) { return Value::alike(m["mission_number"], number); });
        const Value id = mission == missions.end() ? Value() : (*mission)["mission_id"];
        // The missions were worked out once before the loop and still say Achieved after a reward.
        // Only the look into done stops a number that is sent twice in one request; the second
        // goes to the failed ones.
        const bool isOpen = !id.isNull() && (*mission)["reward_status"].asInt64() == Achieved && !contains(done, id);
        if (isOpen &&
            reward(goods, *Tables::row("daily_mission", id.asText()), OfDay, "mission_number", number, received))
            done.push_back(id);
        else
            failed.push_back(Value::map({{"mission_number", number}, {"reason", 1}}));
    }
    // Written once for the whole request. It replaces the note of an earlier day, and also the old
    // list of numbers, whose receipts of today are already in done.
    call.setBlock("missions_received", Value::map({{"day", Missions::day(call)}, {"ids", done}}));
    return Value::map({{"before", before},
                       {"after", stateOf(call)},
                       {"failed_rewards", failed},
                       {"received_rewards", received},
                       {"inventory", goods.inventory()}});
}

// --- for ever

// Of each category those that were received, and the next one.
std::vector<Value> achievements(const Call& call) {
    const Value received = call.block("achievements_received", none);
    std::vector<Value> shown;
    // Categories whose next mission is already shown.
    std::set<int64_t> open;
    for (auto [id, mission] : Tables::rows("achievement_mission").asMap()) {
        const int64_t category = Tables::number(mission, "category"),
                      done = Missions::ever(call, std::to_string(category)),
                      goal = Tables::number(mission, "value1", 1), rate = rateOf(done, goal);
        const bool isReceived = contains(received, id.string());
        // insert says false if the category has an open mission already. With goals 10, 50 and 100
        // in one category and the first received, 10 and 50 are shown and 100 is left out. The
        // order of the table thus decides which comes next.
        if (!isReceived && !open.insert(category).second) continue;
        // Progress is counted for the category, not the single mission. With 70 done, the goal of
        // 50 shows 50 and a rate of 1000; the next goal of 100 then starts at 70 and 700.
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
    // The order of the ids matters: with 120 done, 50 and then 100 are both paid, but if 100 comes
    // first it isn't shown yet and is passed over.
    for (const Value& wanted : listOr(call.request["mission_ids"]).asList()) {
        const std::vector<Value> open = achievements(call); // one may open the next
        const auto mission =
            std::ranges::find_if(open, [&](const Value& m) { return Value::alike(m["mission_id"], wanted); });
        // Unlike endDaily, this tells nothing about ids it passes over. An id sent twice is
        // Received by the second time and ends here too.
        if (mission == open.end() || (*mission)["reward_status"].asInt64() != Achieved) continue;
        const Value& row = *Tables::row("achievement_mission", wanted.asText());
        if (!reward(goods, row, ForEver, "mission_id", wanted, received)) continue;
        const Value known = call.block("achievements_received", none);
        std::vector<Value> done(known.asList().begin(), known.asList().end());
        done.push_back(wanted);
        // Must be stored within the loop, because achievements reads this block anew for the next
        // id.
        call.setBlock("achievements_received", done);
        Value told = Value::map({{"mission_id", wanted}, {"user_exp", 0}});
        for (const char* resource : {"energy", "gem", "gold"}) {
            // Adds up all entries of one resource: gem 5, gold 100 and gem 10 are told as 15 gems,
            // 100 gold and 0 energy. Other goods appear only in "received_rewards".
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
    // A category of achievements adds at most one, however far its progress goes, since only its
    // next mission is listed as open.
    int64_t count = 0;
    for (const std::vector<Value>& missions : {dailyMissions(call), achievements(call)})
        for (const Value& mission : missions) count += mission["reward_status"].asInt64() == Achieved;
    return count;
}

}
