/*
 * Leads a player over the hex maps of a frontier: which hexes she can enter, what clearing them
 * gives, and which map comes next. Her state for each frontier is in the block "frontiers". The
 * constructor first brings it in line with the tables, which can change between two visits, and
 * may write it back while doing so; later changes go through store(). A hex's status isn't kept
 * but worked out from "cleared", "released" and "hours". Callers need to ask canClear() or
 * canRelease() before clear() or release(), which don't check again. The gauge has a block of its
 * own that the frontiers share.
 */
#include "server/rules/Frontiers.h"
#include "base/HexCell.h"
#include "net/webapi/wire/QuestKind.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Inbox.h"
#include "server/rules/Quests.h"
#include "server/rules/Round.h"
#include "server/rules/Tutorial.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr const char *Block = "frontiers", *BonusBlock = "frontier_bonus";
const std::vector<Value> none;
// Waiting is said of locks and clocks alike. The gauge starts at 0 and is full after five hexes: 5
// times 20 is 100.
constexpr int64_t Waiting = 10, Over = 20, PointsForHex = 20, NeedPoints = 100;
enum Status { Hidden = 20, Locked = 30, Open = 40, Cleared = 50 };
enum { Announced = 4 }; // what a frontier's own status says until it begins
enum Kind { NoEnd = 110, Start = 120, Goal = 130 };

base::HexCell cellOf(const Value& row) { return {int(Tables::number(row, "x")), int(Tables::number(row, "y"))}; }

std::vector<Value> listIn(const Value& row, const char* column) {
    const Value* cell = row.find(column);
    return cell && cell->isList() ? std::vector<Value>(cell->asList().begin(), cell->asList().end())
                                  : std::vector<Value>();
}

Value with(const Value& list, int64_t number) {
    std::vector<Value> all(list.asList().begin(), list.asList().end());
    all.emplace_back(number);
    return all;
}

// The maps of a frontier, in their order.
std::vector<std::string> mapsOf(std::string_view frontier) {
    std::vector<std::pair<int64_t, std::string>> maps;
    for (auto [id, row] : Tables::rows("frontier_map").asMap())
        if (Tables::text(row, "frontierId") == frontier)
            maps.emplace_back(Tables::number(row, "titleIndex"), id.string());
    std::ranges::sort(maps);
    std::vector<std::string> ids;
    for (auto& [index, id] : maps) ids.push_back(std::move(id));
    return ids;
}

// In its frontier; null: there is no such map any more.
Value placeOf(std::string_view map) {
    const Value* row = Tables::row("frontier_map", map);
    return row ? Value(Tables::number(*row, "titleIndex")) : Value();
}

size_t keyKinds() { return size_t(std::max<int64_t>(Tables::constant("frontierKeyKindMaxAmount"), 0)); }

// `cleared`, and where a map begins: nobody has to clear that.
std::vector<Value> withStart(std::string_view map, const Value& cleared) {
    // putRight() does this again at each visit, so a start that the table gets later is cleared
    // for her too; contains() keeps a number from being listed twice.
    std::vector<Value> all(cleared.asList().begin(), cleared.asList().end());
    for (auto [key, row] : Tables::rows(std::string(map) + "_hex").asMap())
        if (const Value number = std::stoll(key.string());
            Tables::number(row, "terminationHex") == Start && !contains(all, number))
            all.push_back(number);
    return all;
}

Value begin(const std::string& map) {
    const std::vector<Value> noKeys(keyKinds(), Value(0));
    return Value::map({{"map", map},
                       {"place", placeOf(map)},
                       {"cleared", withStart(map, Value::list({}))},
                       {"released", Value::list({})},
                       {"keys", noKeys},
                       {"hours", Value::map()},
                       {"past", Value::list({})},
                       {"had", Value::list({})}});
}

// As a map is for who has been everywhere on it, and has had all that it brings.
Value finished(const std::string& map) {
    std::vector<Value> everywhere;
    for (auto [key, row] : Tables::rows(map + "_hex").asMap()) everywhere.emplace_back(std::stoll(key.string()));
    // With both names in "had", takeDue() finds nothing to pay, though the map counts as complete.
    return begin(map)
        .with("cleared", everywhere)
        .with("released", everywhere)
        .with("had", Value::list({"clear", "complete"}));
}

// All maps together have the event's round, and count her battles without a hit.
Value withCounts(Value record, const Value& state) {
    // These belong to the frontier and not to one map, so they have to come along when she changes
    // maps.
    for (const char* count : {"perfect", "perfect_chain"}) record = record.with(count, Tables::number(state, count));
    for (const char* round : {"since", "until"})
        if (const Value* at = state.find(round)) record = record.with(round, *at);
    return record;
}

// The next time that it is this hour in Japan.
int64_t nextTime(const std::string& hour) {
    // stoi stops at the colon: "12:30" gives 12 * 3600 + 30 * 60 = 45000 seconds after midnight.
    // If that is past, or is this very second, the hour of tomorrow is meant, 86400 seconds on.
    const int64_t seconds = std::stoi(hour) * 3600 + std::stoi(hour.substr(hour.find(':') + 1)) * 60;
    const int64_t today = Clock::midnight(Clock::today()) + seconds;
    return today > Clock::now() ? today : today + 86400;
}

// What its record has more, if it belongs to an event.
Value eventOf(const std::string& frontier) {
    const Value events = Tables::own("frontiers")["events"], *event = events.find(frontier);
    if (!event) return Value::map({{"quest_type", int(WebApi::QuestKind::FrontierQuest)}});
    return event->without("part_id").with("quest_type", int(WebApi::QuestKind::FrontierEvent));
}

// Buffs raise or lower amounts by so many percent.
Value rewardsIn(Goods& goods, const Value& row, const char* ids, const char* counts, const Value& buffs = {}) {
    std::vector<Goods::Good> all = Goods::in(row, ids, counts);
    for (Goods::Good& good : all) {
        // Percentages of several buffs are added to 100 before they apply: +20 and -50 make 70,
        // and 10 pieces become 7, rounded down. Less than nothing can't be given, hence the limit
        // at 0.
        int64_t percent = 100;
        for (size_t i = 0; i < buffs.size(); ++i) {
            const Value* buff = Tables::row("frontier_buff", buffs[i].asText());
            if (buff && Tables::text(*buff, "categoryId") == "clear_reward_amount_change" &&
                Tables::text(*buff, "targetId") == good.id)
                percent += Tables::number(*buff, "value");
        }
        good.amount = good.amount * std::max<int64_t>(percent, 0) / 100;
    }
    return goods.give(all);
}

}

// What a map brings once.
struct Frontier::MapReward {
    // `name` is what "had" remembers, `told` the key under which an answer carries the reward, and
    // the other two are columns of frontier_map.
    const char *name, *told, *ids, *counts;
    bool (Frontier::*isEarned)() const;
    static const MapReward all[2];
};
const Frontier::MapReward Frontier::MapReward::all[2] = {
    {"clear", "map_clear_rewards", "clearRewardCatalogIds", "clearRewardCounts", &Frontier::hasReachedGoal},
    {"complete", "map_complete_rewards", "completeRewardCatalogIds", "completeRewardCounts", &Frontier::isComplete}};

Frontier::Frontier(const Call& call, std::string_view id) : call_(call), id_(id) {
    const auto maps = mapsOf(id);
    if (maps.empty()) throw std::runtime_error("there is no frontier " + id_);
    const Value known = call.block(Block);
    const Value* state = known.isMap() ? known.find(id) : nullptr;
    state_ = state ? *state : begin(maps.front());
    const Value events = Tables::own("frontiers")["events"], *event = events.find(id_);
    if (event && Tables::isOn(*event)) { // one that comes back begins anew
        const Round now = Round::of(*event);
        // After an earlier round everything starts over, counts included; the next line notes the
        // new round, so this happens once. While the event isn't on, her state keeps the round it
        // has.
        if (now.isAfter(Round::in(state_))) state_ = begin(maps.front());
        if (const Value noted = now.notedIn(state_); !Value::alike(noted, state_)) store(noted);
    }
    // The order matters: putRight() reads the hexes of the map that findHerMap() settles on, and
    // startClocks() goes by the places that are cleared in the end. Away from her own map there is
    // nothing to put right.
    findHerMap(maps);
    if (!isAway_) putRight(maps);
    startClocks();
}

// Her own map, if it is there or has come back, else the next one. Where there is none she has been everywhere: begun
// anew, a map would give its rewards twice. What she clears there isn't noted, so that she finds her own as she left
// it.
void Frontier::findHerMap(const std::vector<std::string>& maps) {
    const bool isGone = placeOf(map()).isNull();
    // "left" is the state of the map that vanished under her. It comes back when that map does, or
    // when the one she was sent to is gone as well. As it is taken up again before a further map
    // is sought, one "left" never holds another.
    if (const Value* left = state_.find("left"); left && (isGone || !placeOf((*left)["map"].asText()).isNull()))
        store(withCounts(*left, state_));
    if (!placeOf(map()).isNull()) return;
    // past() needs the place to tell which maps came before one that isn't listed any more.
    if (!state_.contains("place")) throw std::runtime_error("the map " + std::string(map()) + " is gone");
    if (const Value next = onwards(maps); !next.isNull()) return store(next.with("left", state_));
    // From here on store() writes the counts alone, and leaves her real state in the block.
    isAway_ = true;
    state_ = withCounts(finished(maps.back()), state_);
}

// She goes on from where her map begins by now. An older state has had what it shows as had. And she has the keys that
// her places give by now: one that was put on a place which she had cleared, too. None that she has is taken away.
void Frontier::putRight(const std::vector<std::string>& maps) {
    // state_ is changed first, because the conditions for rewards below read it; `before` is kept
    // to see whether there is anything to write.
    const Value before = std::exchange(state_, state_.with("cleared", withStart(map(), state_["cleared"])));
    Value now = state_.with("place", placeOf(map())).with("past", past(maps));
    // Otherwise takeDue() would find the rewards of such a state due, and pay them.
    if (!now.contains("had")) {
        std::vector<Value> had;
        for (const MapReward& reward : MapReward::all)
            if ((this->*reward.isEarned)()) had.emplace_back(reward.name);
        now = now.with("had", had);
    }
    // What she must have at least: the keys of her cleared places less those spent on released
    // ones. Two places with colour 0 and one lock that took 1 make 1; if her state says 0 it
    // becomes 1, and 3 stays 3.
    std::vector<int64_t> least(keyKinds());
    for (const Value& hex : state_["cleared"].asList())
        for (const Value& colour : find(hex.asInt64()) ? listIn(rowOf(hex.asInt64()), "itemHintIndexes") : none)
            if (const auto at = size_t(colour.asInt64()); at < least.size()) ++least[at];
    for (const Value& hex : state_["released"].asList()) {
        const auto cost = find(hex.asInt64()) ? listIn(rowOf(hex.asInt64()), "requireMapItems") : none;
        for (size_t i = 0; i < std::min(cost.size(), least.size()); ++i) least[i] -= cost[i].asInt64();
    }
    std::vector<Value> keys(state_["keys"].asList().begin(), state_["keys"].asList().end());
    // Not shortened, so keys of a colour that the constant doesn't count any more are kept.
    keys.resize(std::max(keys.size(), least.size()), Value(0));
    for (size_t i = 0; i < least.size(); ++i) keys[i] = std::max(keys[i].asInt64(), least[i]);
    now = now.with("keys", keys);
    if (!Value::alike(now, before)) store(now);
}

// The maps that she has left. An older state has left all that come before its own.
std::vector<Value> Frontier::past(const std::vector<std::string>& maps) const {
    if (const Value* known = state_.find("past")) return {known->asList().begin(), known->asList().end()};
    // If her map is still listed, the ones ahead of it count as left; if it is gone, those whose
    // index is below its noted place.
    const bool isThere = std::ranges::count(maps, map());
    std::vector<Value> before;
    for (const std::string& id : maps) {
        if (isThere ? id == map() : placeOf(id).asInt64() >= state_["place"].asInt64()) break;
        before.emplace_back(id);
    }
    return before;
}

// As she begins the next map that she hasn't left yet, in whatever order they are now. Null where there is none.
Value Frontier::onwards(const std::vector<std::string>& maps) const {
    const std::vector<Value> past = this->past(maps);
    // Searches from the first map and not from hers. With A, N, B, C, where she has left A and
    // stands on B, a newly put in N comes before C.
    const auto next =
        std::ranges::find_if(maps, [&](const std::string& id) { return id != map() && !contains(past, id); });
    return next == maps.end() ? Value() : behindHers(begin(*next), maps);
}

Value Frontier::behindHers(const Value& state, const std::vector<std::string>& maps) const {
    std::vector<Value> past = this->past(maps);
    past.push_back(state_["map"]);
    return withCounts(state.with("past", past), state_);
}

void Frontier::store(Value state) {
    state_ = std::move(state);
    const Value known = call_.block(Block), all = known.isMap() ? known : Value::map();
    // Away she plays on a finished map that is in memory alone. Counts are merged into the state
    // in the block, and places or keys changed there are dropped.
    call_.setBlock(Block, all.with(id_, isAway_ ? withCounts(all[id_], state_) : state_));
}

// --- how it stands

std::vector<Frontier::Hex> Frontier::all() const {
    std::vector<Hex> hexes;
    for (auto [key, row] : Tables::rows(std::string(map()) + "_hex").asMap())
        hexes.push_back({std::stoll(key.string()), &row});
    return hexes;
}

const Value* Frontier::find(int64_t hex) const { return Tables::row(std::string(map()) + "_hex", std::to_string(hex)); }

const Value& Frontier::rowOf(int64_t hex) const {
    const Value* row = find(hex);
    if (!row) throw std::runtime_error("the map has no hex " + std::to_string(hex));
    return *row;
}

bool Frontier::has(const char* list, int64_t hex) const {
    return std::ranges::any_of(state_[list].asList(), [hex](const Value& one) { return one.asInt64() == hex; });
}

// From a cleared neighbour, or from those that the tables name, wherever they lie.
bool Frontier::isReached(const Hex& hex) const {
    if (has("cleared", hex.number)) return true;
    // Named premises replace the rule of neighbours: all of them must be cleared, and a cleared
    // hex next to it doesn't help.
    const auto premises = listIn(*hex.row, "premiseHex");
    if (!premises.empty())
        return std::ranges::all_of(
            premises, [this](const Value& id) { return has("cleared", std::stoll(std::string(id.asText()))); });
    return std::ranges::any_of(state_["cleared"].asList(), [&](const Value& other) {
        const Value* row = find(other.asInt64());
        return row && cellOf(*row).stepsTo(cellOf(*hex.row)) == 1;
    });
}

int64_t Frontier::releaseAt(int64_t hex) const {
    // 0 says that there is nothing to wait for: no clock, one that has run out, or one that
    // justReleased() has set to 0.
    const Value* at = state_["hours"].find(std::to_string(hex));
    return at && at->asInt64() > Clock::now() ? at->asInt64() : 0;
}

// A hex begins to wait when it is reached.
void Frontier::startClocks() {
    const Value hours = Tables::own("frontiers")["hours"], *ofMap = hours.find(map());
    if (!ofMap) return;
    for (const Hex& hex : all()) {
        const std::string key = std::to_string(hex.number);
        const Value* hour = ofMap->find(key);
        // A clock that was started keeps its key, even at 0, so it isn't started a second time.
        // The hour is fixed here, at the first visit or step after the hex is reached.
        if (hour && !state_["hours"].contains(key) && isReached(hex) && !has("cleared", hex.number))
            store(state_.with("hours", state_["hours"].with(key, nextTime(std::string(hour->asText())))));
    }
}

int64_t Frontier::statusOf(const Hex& hex) const {
    if (has("cleared", hex.number)) return Cleared;
    if (isReached(hex)) return Open;
    const auto others = all();
    // Locked is the edge of what she sees: a hex next to one that she has reached, without being
    // reached itself. Whatever lies further off is Hidden.
    const bool isNear = std::ranges::any_of(others, [&](const Hex& other) {
        return cellOf(*other.row).stepsTo(cellOf(*hex.row)) == 1 && isReached(other);
    });
    return isNear ? Locked : Hidden;
}

Value Frontier::recordOf(const Hex& hex) const {
    const int64_t status = statusOf(hex), kind = Tables::number(*hex.row, "terminationHex", NoEnd);
    std::vector<Value> buffs;
    // A buff works on places still to be cleared, from a cleared hex up to "length" steps away.
    // clear() therefore has to ask for them before it stores the hex as cleared.
    if (status != Cleared)
        for (const Value& other : state_["cleared"].asList()) {
            const Value* row = find(other.asInt64());
            for (const Value& buff : row ? listIn(*row, "clearBuffs") : std::vector<Value>()) {
                const Value* cells = Tables::row("frontier_buff", buff.asText());
                if (cells && cellOf(*row).stepsTo(cellOf(*hex.row)) <= Tables::number(*cells, "length"))
                    buffs.push_back(buff);
            }
        }
    Value record = Value::map(
        {{"hex_id", hex.number}, {"status", status}, {"termination_status", kind}, {"effective_buffs", buffs}});
    // A hex that asks for no keys gets no "lock_status" at all, so canRelease() refuses it and
    // canClear() sees no lock.
    const auto keys = listIn(*hex.row, "requireMapItems");
    if (std::ranges::any_of(keys, [](const Value& count) { return count.asInt64() > 0; }))
        record =
            record.with("lock_status", has("released", hex.number) || status == Cleared ? Value(Over) : Value(Waiting));
    if (const int64_t at = releaseAt(hex.number))
        record = record.with("time_release", Value::map({{"release_at", at}, {"status", Waiting}}));
    return record;
}

Value Frontier::hexes() const {
    std::vector<Value> records;
    for (const Hex& hex : all()) records.push_back(recordOf(hex));
    return records;
}

Value Frontier::changedSince(const Value& before) const {
    std::vector<Value> changed;
    // Compares place by place, so `before` has to come from hexes() on the same map.
    const Value now = hexes();
    for (size_t i = 0; i < now.size(); ++i)
        if (!Value::alike(now[i], before[i])) changed.push_back(now[i]);
    return changed;
}

Value Frontier::record() const {
    const Value* row = Tables::row("frontier_map", map());
    Value record = Value::map({{"frontier_id", id_},
                               {"map_id", state_["map"]},
                               {"map_items", state_["keys"]},
                               {"has_trailer", false},
                               {"status", isComplete()       ? 3
                                          : hasReachedGoal() ? 2
                                                             : 1}});
    for (const MapReward& reward : MapReward::all) {
        std::vector<Value> all;
        // After a change of the map it would promise again what she has had.
        if ((this->*reward.isEarned)() || !contains(state_["had"], reward.name))
            for (const Goods::Good& good : Goods::in(*row, reward.ids, reward.counts))
                all.push_back(Value::map({{"catalog_id", good.id}, {"amount", good.amount}}));
        record = record.with(reward.told, all);
    }
    for (auto [name, value] : eventOf(id_).asMap()) record = record.with(name.string(), value);
    return record;
}

std::vector<Value> Frontier::ofEvents(const Call& call, std::string_view part) {
    std::vector<Value> records;
    // Events of the part that haven't ended are told, from AnnouncedFor ahead of their start.
    // Until they are on, the status of her map gives way to Announced.
    for (auto [id, event] : Tables::own("frontiers")["events"].asMap())
        if (event["part_id"].asText() == part && Tables::number(event, "end_at") > Clock::now() &&
            Tables::number(event, "start_at") <= Clock::now() + Quests::AnnouncedFor) {
            const std::string name = "the frontier \"" + id.string() + "\"";
            const Value record = call.part(name, [&] { return Frontier(call, id.text()).record(); });
            if (record.isNull()) continue;
            records.push_back(Tables::isOn(event) ? record : record.with("status", int(Announced)));
        }
    return records;
}

Value Frontier::justReleased() {
    std::vector<Value> records;
    for (const Hex& hex : all()) {
        const std::string key = std::to_string(hex.number);
        const Value* at = state_["hours"].find(key);
        // 0 marks an hour that has been dealt with. One that has run out is set to 0 here, so it
        // is answered once; a hex cleared meanwhile is marked without being told.
        if (!at || at->asInt64() == 0 || at->asInt64() > Clock::now()) continue;
        if (!has("cleared", hex.number)) records.push_back(recordOf(hex));
        store(state_.with("hours", state_["hours"].with(key, 0)));
    }
    return records;
}

bool Frontier::isComplete() const {
    return std::ranges::all_of(all(), [this](const Hex& hex) { return has("cleared", hex.number); });
}

bool Frontier::hasReachedGoal() const {
    const auto hexes = all();
    return std::ranges::any_of(hexes, [this](const Hex& hex) {
        return Tables::number(*hex.row, "terminationHex") == Goal && has("cleared", hex.number);
    });
}

// --- what her map owes her

std::vector<const Frontier::MapReward*> Frontier::takeDue() {
    // Notes the rewards as had and leaves it to the caller to give them, so the answer mustn't be
    // dropped. On a map that isn't hers nothing is due.
    std::vector<const MapReward*> due;
    if (isAway_) return due;
    std::vector<Value> had(state_["had"].asList().begin(), state_["had"].asList().end());
    for (const MapReward& reward : MapReward::all)
        if ((this->*reward.isEarned)() && !contains(had, reward.name)) {
            due.push_back(&reward);
            had.emplace_back(reward.name);
        }
    if (!due.empty()) store(state_.with("had", had));
    return due;
}

void Frontier::settle() {
    const Value* row = Tables::row("frontier_map", map());
    for (const MapReward* reward : takeDue())
        for (const Goods::Good& good : Goods::in(*row, reward->ids, reward->counts))
            Inbox::put(call_, good.id, good.amount, "フロンティアの報酬です");
}

// --- what the player does

bool Frontier::isOn() const {
    const Value events = Tables::own("frontiers")["events"], *event = events.find(id_);
    return !event || Tables::isOn(*event);
}

bool Frontier::canClear(int64_t number, By by) const {
    const Hex hex{number, find(number)};
    if (!hex.row) return false; // taken out while she fought there
    const Value record = recordOf(hex);
    const Value* lock = record.find("lock_status");
    if (record["status"].asInt64() != Open || record.contains("time_release") || (lock && lock->asInt64() == Waiting))
        return false;
    const bool isBattle = !Tables::text(*hex.row, "questId").empty();
    // Skipping asks for the hex's permission alone, whether there is a battle or not. The other
    // ways exclude each other: with a "questId" it takes a battle, without one a battle isn't
    // possible.
    if (by == By::Skip) {
        const Value* canSkip = hex.row->find("canGiveUp");
        return canSkip && canSkip->asBool();
    }
    return isBattle == (by == By::Battle);
}

bool Frontier::canFight(int64_t number) const {
    constexpr int64_t Endless = 90;
    // Endless hexes can be fought again after they are cleared, which canClear() refuses as their
    // status is no longer Open.
    return canClear(number, By::Battle) ||
           (has("cleared", number) && Tables::number(rowOf(number), "hexType") == Endless);
}

std::string Frontier::stageOf(int64_t number) const { return Tables::text(rowOf(number), "questId"); }

int64_t Frontier::supportOf(int64_t number) const {
    const Value* row = find(number);
    return row ? Tables::number(*row, "supportType", Quests::Everybodys) : Quests::Everybodys;
}

Frontier::Price Frontier::priceOf(int64_t number, bool withGold) const {
    const Value& row = rowOf(number);
    if (withGold) return {"gold", Tables::number(row, "giveUpCost")};
    for (auto [id, type] : Tables::rows("hex_type").asMap())
        if (Tables::number(type, "code") == Tables::number(row, "hexType"))
            return {"ticket_012_01", Tables::number(type, "giveUpTicketCost")};
    return {"ticket_012_01", 0};
}

Value::Map Frontier::clear(Goods& goods, int64_t number) {
    // All taken before the hex is stored as cleared: `before` is what changedSince() compares
    // with, and a cleared hex has no effective buffs any more.
    const Value before = hexes(), &row = rowOf(number), buffs = recordOf({number, &row})["effective_buffs"];
    const Value* map = Tables::row("frontier_map", state_["map"].asText());
    std::vector<Value> keys(state_["keys"].asList().begin(), state_["keys"].asList().end()),
        gained(keys.size(), Value(0));
    for (const Value& colour : listIn(row, "itemHintIndexes"))
        if (const auto at = size_t(colour.asInt64()); at < keys.size())
            keys[at] = keys[at].asInt64() + 1, gained[at] = gained[at].asInt64() + 1;
    // Once she has cleared something here she stays: without "left", findHerMap() doesn't take her
    // back when her former map returns.
    store(state_.with("cleared", with(state_["cleared"], number)).with("keys", keys).without("left"));
    startClocks();
    Tutorial::hexCleared(call_, goods);

    const Value known = bonus(call_);
    const int64_t points = known["current_point"].asInt64();
    // A full gauge stays at 100 until empty(), while the answer still names 20 as added and 100 as
    // the points before.
    call_.setBlock(BonusBlock, known.with("current_point", std::min(points + PointsForHex, NeedPoints)));
    Value::Map detail;
    detail.set("accum_bonus", bonus(call_).with("addition", Value::map({{"additional_point", PointsForHex},
                                                                        {"additional_reason", 1},
                                                                        {"pre_point", points}})));
    detail.set("clear_rewards", rewardsIn(goods, row, "firstRewardCatalogIds", "firstRewardCounts", buffs));
    // takeDue() looks at "cleared", which is stored by now, so the last hex of a map pays for
    // itself and the map in one answer.
    for (const MapReward* reward : takeDue())
        detail.set(reward->told, rewardsIn(goods, *map, reward->ids, reward->counts));
    detail.set("map_items", gained);
    detail.set("frontier", record());
    detail.set("modified_hexes", changedSince(before));
    return detail;
}

Value Frontier::perfect() const {
    const Value bonus = Tables::own("frontiers")["perfect"];
    if (Tables::own("frontiers")["events"].contains(id_)) return {};
    return Value::map({{"success_number", Tables::number(state_, "perfect")},
                       {"consecutive_success_number", Tables::number(state_, "perfect_chain")},
                       {"success_number_to_gachapoint", bonus["count"]}});
}

// It begins anew when it has brought something.
Value Frontier::won(Goods& goods, const Value& logs) {
    enum { Supporter = 3, Factor = 300 }; // her place in the log, and why gacha points came
    const Value before = perfect(), *hits = logs.find("hit_number");
    if (before.isNull() || !hits || hits->empty()) return before;
    const bool isPerfect = std::ranges::all_of(hits->asList(), [](const Value& one) {
        return one["slot"].asInt64() == Supporter || one["value"].asInt64() == 0;
    });
    // The two counts differ: a hit ends the chain but leaves the number as it is. If 5 are needed
    // and she has 4, a perfect battle tells 5 and stores 0, while the chain goes on.
    const int64_t count = before["success_number"].asInt64() + isPerfect;
    const int64_t chain = isPerfect ? before["consecutive_success_number"].asInt64() + 1 : 0;
    const bool isEnough = count >= before["success_number_to_gachapoint"].asInt64();
    store(state_.with("perfect", isEnough ? 0 : count).with("perfect_chain", chain));
    const Value now = before.with("success_number", count).with("consecutive_success_number", chain);
    if (!isEnough) return now;
    const int64_t points = Tables::own("frontiers")["perfect"]["gacha_point"].asInt64();
    goods.addFactor(Factor, points);
    return now.with("rewards", Value::list({goods.give({"gacha_point", points})}));
}

bool Frontier::canRelease(int64_t number) const {
    // A running clock doesn't matter here, so keys can be spent while the hour is awaited. Colours
    // beyond her list count as 0 keys.
    const Value record = recordOf({number, &rowOf(number)}), *lock = record.find("lock_status");
    if (record["status"].asInt64() != Open || !lock || lock->asInt64() != Waiting) return false;
    const auto needed = listIn(rowOf(number), "requireMapItems");
    for (size_t i = 0; i < needed.size(); ++i)
        if (needed[i].asInt64() > (i < state_["keys"].size() ? state_["keys"][i].asInt64() : 0)) return false;
    return true;
}

Value::Map Frontier::release(int64_t number) {
    const Value before = hexes();
    const auto needed = listIn(rowOf(number), "requireMapItems");
    std::vector<Value> keys(state_["keys"].asList().begin(), state_["keys"].asList().end());
    // canRelease() has to come first, or counts could fall below 0. The hex isn't cleared by this;
    // its lock turns from Waiting to Over.
    for (size_t i = 0; i < std::min(needed.size(), keys.size()); ++i) keys[i] = keys[i].asInt64() - needed[i].asInt64();
    store(state_.with("released", with(state_["released"], number)).with("keys", keys));
    Value::Map detail;
    detail.set("frontier", record());
    detail.set("modified_hexes", changedSince(before));
    return detail;
}

bool Frontier::canGiveUp() const {
    const Value* row = Tables::row("frontier_map", map());
    const Value* can = row ? row->find("canGiveUp") : nullptr;
    return can && can->asBool() && !hasReachedGoal() && !onwards(mapsOf(id_)).isNull();
}

Frontier::Price Frontier::priceOfMap(bool withGold) const {
    if (withGold) return {"gold", Tables::number(*Tables::row("frontier_map", map()), "giveUpCost")};
    return {"gem", Tables::constant("frontierGiveupPrice")};
}

bool Frontier::goOn() {
    const auto maps = mapsOf(id_);
    if (isAway_) return false;
    Value next = onwards(maps);
    // After a change of order she can stand short of the last map with nothing left to begin. She
    // is then put on the last one as finished, so its rewards aren't paid again.
    if (next.isNull()) {
        if (map() == maps.back()) return false;
        next = behindHers(finished(maps.back()), maps); // she has been there before it became the last one
    }
    store(next);
    startClocks();
    return true;
}

void Frontier::leaveTheLast() {
    const auto maps = mapsOf(id_);
    // A map put in before hers would otherwise stay out of reach, as there is nothing left to
    // clear here. If she has left them all, goOn() answers false and she stays.
    if (isOn() && map() == maps.back() && isComplete()) goOn();
}

// --- the gauge

Value Frontier::bonus(const Call& call) {
    const Value known = call.block(BonusBlock);
    return known.isMap() ? known : Value::map({{"current_point", 0}, {"need_point", NeedPoints}, {"pattern_code", 10}});
}

Frontier::Gifts Frontier::gifts(const Call& call, int64_t party) {
    Gifts gifts{bonus(call)["pattern_code"].asInt64(), {}, {}};
    // A pattern with a row names its gifts there. Without one they are cubes, chosen by the
    // members of the party.
    if (const Value* row = Tables::row("frontier_accum_bonus_pattern_detail", std::to_string(gifts.pattern))) {
        for (const Value& id : listIn(*row, "catalogIds")) gifts.ids.emplace_back(id.asText());
        return gifts;
    }
    const Value parties =
        call.block("parties"); // somebody's cube for each place of the party, as the device counts them
    for (const Value& one : parties["any"].asList())
        if (one["party_type"].asText() == "normal" && one["party_number"].asInt64() == party)
            for (const Value& slot : one["slots"].asList()) {
                const Value* row = Tables::row("chara_base", slot["unit_id"].asText());
                gifts.units.emplace_back(row ? slot["unit_id"].asText() : "");
                // The remainder picks one of three cubes: rarity 5 gives 5 % 3 = 2 and so
                // cube_003_01. A place without a known character keeps "", so that the later ones
                // don't move up.
                gifts.ids.push_back(row ? "cube_00" + std::to_string(1 + Tables::number(*row, "rarity") % 3) + "_01"
                                        : "");
            }
    // Three places even for a smaller or unknown party, so that the extra cube is at index 3.
    gifts.ids.resize(3);                                                           // places of a party
    gifts.ids.push_back("cube_00" + std::to_string(1 + Clock::now() % 3) + "_01"); // anybody's
    return gifts;
}

bool Frontier::empty(const Call& call) {
    const Value known = bonus(call);
    // Refused until the gauge is full. The pattern changes between 10 and 20 with it, so gifts()
    // has to be asked before.
    if (known["current_point"].asInt64() < NeedPoints) return false;
    call.setBlock(BonusBlock,
                  known.with("current_point", 0).with("pattern_code", known["pattern_code"].asInt64() == 10 ? 20 : 10));
    return true;
}

}
