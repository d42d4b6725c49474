// Episodes of the characters: which of them a player can read, and what reading one brings.
#include "server/Tables.h"
#include "server/rules/Episodes.h"
#include "server/rules/Goods.h"
#include "server/rules/Tutorial.h"
#include "server/rules/Upkeep.h"
#include <algorithm>
#include <map>

namespace server {

using base::Value;

namespace {

// The order of the values matters: everything up to Rewarded can be read, and start() and
// openEpisodes() compare with it. Only Read and Rewarded are stored for a player; the others are
// worked out anew each time, and those from 10 on name the first thing that is lacking.
enum Status {
    New = 1,
    Read = 2,
    Rewarded = 3,
    NeedsEpisode = 10,
    NeedsQuest = 20,
    NeedsUnit = 30,
    NeedsLevel = 40,
    NeedsPoints = 50
};
constexpr int OfActress = 1;

// How the ids of an actress's cards end, by their rarity.
bool isOfRarity(std::string_view unit, int64_t rarity) {
    // Each rarity has room for two ends. Only the fourth needs both, and the others repeat theirs
    // to fill the pair.
    static constexpr std::string_view ends[][2] = {{"_01", "_01"}, {"_02", "_02"}, {"_04", "_04"}, {"_05", "_70"}};
    // The range is checked first because the rarity serves as the index: 0 or 5 would read outside
    // the table.
    return rarity >= 1 && rarity <= 4 &&
           std::ranges::any_of(ends[rarity - 1], [&](std::string_view end) { return unit.ends_with(end); });
}

// "none" names nobody and nothing, as on the device.
std::string nameIn(const Value& row, const char* column) {
    // Turning "none" into an empty string lets callers test for both with empty().
    const std::string name = Tables::text(row, column);
    return name == "none" ? "" : name;
}

// The highest level among the cards that an episode asks for: 0 where she has none of them, -1 where it asks for none.
int64_t levelAskedFor(const Call& call, const Value& row) {
    const std::string card = nameIn(row, "targetUnit"), actress = Tables::text(row, "target");
    const int64_t rarity = Tables::number(row, "targetActressRarity");
    // The two special results must stay apart: statusOf() takes 0 for a missing card and lets -1
    // pass.
    if (card.empty() && rarity == 0) return -1;
    int64_t best = 0;
    const Value units = call.block("units");
    for (const Value& unit : units.asList()) {
        const std::string id(unit["unit_id"].asText());
        const Value* base = Tables::row("chara_base", id);
        // A card named by the row is the only one that counts. Otherwise each card of the actress
        // with exactly the asked rarity does, not those above it: rarity 3 takes ids that end in
        // "_04" and leaves "_05" out.
        const bool fits =
            card.empty() ? base && Tables::text(*base, "actressId") == actress && isOfRarity(id, rarity) : id == card;
        if (fits) best = std::max(best, unit["level"].asInt64());
    }
    return best;
}

// Looks for the episode of the same actress and group whose number is one lower, and wants it
// finished. The first of a group needs nothing, and a gap in the numbers doesn't block what
// follows it.
bool hasReadBefore(const Value& row, const Value& read) {
    const int64_t number = Tables::number(row, "scenarioNumber");
    if (number <= 1) return true;
    for (const auto& [id, other] : Tables::rows("actress_scenario").asMap())
        if (Tables::text(other, "target") == Tables::text(row, "target") &&
            Tables::number(other, "scenarioGroup") == Tables::number(row, "scenarioGroup") &&
            Tables::number(other, "scenarioNumber") == number - 1) {
            const Value* status = read.find(id.string());
            return status && status->asInt64() == Rewarded; // one that was only begun opens nothing
        }
    return true;
}

// Either kind of points is enough: with 100 and 50 required, 20 actress points and 60 love points
// open the episode. So a requirement of 0 in one column makes the other meaningless. A player who
// doesn't have the actress counts as having 0 of both.
bool hasPoints(const Call& call, const Value& row) {
    const int64_t points = Tables::number(row, "requiredPoint"), love = Tables::number(row, "requiredLovePoint");
    const Value actresses = call.block("actresses");
    for (const Value& actress : actresses.asList())
        if (actress["actress_id"].asText() == Tables::text(row, "target"))
            return actress["actress_point"].asInt64() >= points || actress["love_point"].asInt64() >= love;
    return points <= 0 || love <= 0;
}

bool hasCleared(const Call& call, const std::string& section) {
    constexpr int64_t Clear = 2; // as in Quests.cpp
    if (section.empty()) return true;
    const Value quests = call.block("quests");
    const Value* levels = quests.isNull() ? nullptr : quests.find(section);
    // One cleared level of the section is enough, whichever it is.
    return levels && std::ranges::any_of(levels->asMap(), [](const auto& level) {
               return Tables::number(level.value, "status") >= Clear;
           });
}

// A stored status wins over all conditions, so an episode once begun stays readable even if its
// row asks for more later. For the rest the order of the checks decides which need the player is
// told of when several are unmet.
int64_t statusOf(const Call& call, const std::string& id, const Value& row, const Value& read) {
    if (const Value* status = read.find(id)) return status->asInt64();
    if (!hasReadBefore(row, read)) return NeedsEpisode;
    if (!hasCleared(call, nameIn(row, "requiredSections"))) return NeedsQuest;
    const int64_t level = levelAskedFor(call, row);
    // The wanted level has to come from the same kind of condition that levelAskedFor() followed:
    // the named card's, or the actress's by rarity.
    const int64_t wanted =
        Tables::number(row, nameIn(row, "targetUnit").empty() ? "targetActressLevel" : "targetUnitLevel");
    if (level == 0) return NeedsUnit;
    // With a wanted level of 30, a best card at 29 gives NeedsLevel and one at 30 goes on to the
    // points.
    if (level > 0 && level < wanted) return NeedsLevel;
    return hasPoints(call, row) ? New : NeedsPoints;
}

// The list follows the order of the table's rows, and changed() depends on that when it compares
// two of these lists place by place.
std::vector<Value> all(const Call& call) {
    const Value read = call.block("scenarios", Value::map());
    std::vector<Value> list;
    for (const auto& [id, row] : Tables::rows("actress_scenario").asMap())
        list.push_back(Value::map(
            {{"scenario_id", id.string()}, {"status", statusOf(call, id.string(), row, read)}, {"type", OfActress}}));
    return list;
}

// What is another one now.
Value changed(const std::vector<Value>& before, const std::vector<Value>& after) {
    // Compares by index, so both lists must come from all() and have the same length.
    std::vector<Value> list;
    for (size_t i = 0; i < after.size(); ++i)
        if (!(before[i] == after[i])) list.push_back(after[i]);
    return Value::map({{"actress", list}, {"unit", Value::list({})}});
}

Value getList(Call& call) {
    return Value::map({{"scenarios", Value::map({{"actress", all(call)}, {"unit", Value::list({})}})}});
}

struct Episode {
    std::string id;
    // Refers to the table's own row, so an Episode is meant to live no longer than the request.
    const Value& row;
    int64_t status;
};
Episode asked(const Call& call) {
    const std::string id(call.request["scenario_id"].asText());
    const Value* row = Tables::row("actress_scenario", id);
    if (!row) throw Refusal{SheetVersion}; // taken out while she read it
    // The status is that of this moment. It doesn't follow when "scenarios" is written afterwards,
    // which start() and end() rely on.
    return {id, *row, statusOf(call, id, *row, call.block("scenarios", Value::map()))};
}

// An episode that was already rewarded yields nothing, so reading it again pays nothing.
std::vector<Goods::Good> rewardsOf(const Episode& episode) {
    return episode.status == Rewarded ? std::vector<Goods::Good>() : Goods::in(episode.row, "catalogIds", "counts");
}

// Tells what the episode will bring but gives none of it; that is left to end().
Value start(Call& call) {
    const std::vector<Value> before = all(call);
    const Episode episode = asked(call);
    if (episode.status > Rewarded) throw std::runtime_error("the episode isn't open: " + episode.id);
    // Only a new episode is marked. Writing Read over Rewarded would make end() pay a second time.
    if (episode.status == New)
        call.setBlock("scenarios", call.block("scenarios", Value::map()).with(episode.id, int(Read)));
    std::vector<Value> rewards;
    for (const auto& [id, amount, level] : rewardsOf(episode))
        rewards.push_back(Value::map({{"catalog_id", id}, {"amount", amount}, {"level", 1}}));
    return Value::map({{"modified_scenarios", changed(before, all(call))},
                       {"rewards", rewards},
                       {"scenario_id", episode.id},
                       {"type", call.request["type"]},
                       {"unit_id", call.request["unit_id"]}});
}

Value end(Call& call) {
    // The whole list is taken before anything changes, because ending one episode can open others,
    // such as the next number in its group, and the answer has to name those too.
    const std::vector<Value> before = all(call);
    const Episode episode = asked(call);
    // An episode that is open but wasn't started is refused here, so the rewards can't be had
    // without a start.
    if (episode.status != Read && episode.status != Rewarded)
        throw std::runtime_error("the episode hasn't begun: " + episode.id);
    Goods goods(call);
    const Value rewards = goods.give(rewardsOf(episode));
    // From here on the episode is Rewarded, which is what hasReadBefore() wants for the next one.
    call.setBlock("scenarios", call.block("scenarios", Value::map()).with(episode.id, int(Rewarded)));
    Tutorial::finish(call, goods, "main_1stCommu");
    return Value::map({{"inventory", goods.inventory()},
                       {"max_resource", goods.maxResource()},
                       {"modified_scenarios", changed(before, all(call))},
                       {"profile", blockOfToday(call, "profile")},
                       {"resource", goods.resource()},
                       {"rewards", rewards}});
}

const Endpoints endpoints{{"api/v2/scenario/get_list", getList},
                          {"api/v2/scenario/start_scenario", start},
                          {"api/v2/scenario/end_scenario", end}};

}

// Takes new, begun and finished ones alike. A caller that compares two of these sets therefore
// sees an episode appear when it opens, and no change when it is read.
std::set<std::string> openEpisodes(const Call& call) {
    std::set<std::string> open;
    for (const Value& episode : all(call))
        if (episode["status"].asInt64() <= Rewarded) open.emplace(episode["scenario_id"].asText());
    return open;
}

// Home's button leads to the first one's, and isn't there where the player lacks her.
Value unreadEpisodes(const Call& call) {
    // The counts start at 0 for each actress of whom the player has a card. An episode whose
    // target isn't among them is passed over before its status is worked out.
    const Value read = call.block("scenarios", Value::map()), units = call.block("units");
    std::map<std::string, int64_t> counts;
    for (const Value& unit : units.asList())
        if (const Value* base = Tables::row("chara_base", std::string(unit["unit_id"].asText())))
            counts[Tables::text(*base, "actressId")] = 0;
    for (const auto& [id, row] : Tables::rows("actress_scenario").asMap())
        if (const auto her = counts.find(Tables::text(row, "target"));
            her != counts.end() && statusOf(call, id.string(), row, read) == New)
            ++her->second;
    // The map sorts by id, so "the first one" is the lowest actress id that has something new.
    std::vector<Value> list;
    for (const auto& [actress, count] : counts)
        if (count > 0) list.push_back(Value::map({{"actress_id", actress}, {"count", count}}));
    return list;
}
}
