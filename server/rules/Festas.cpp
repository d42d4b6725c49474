/*
 * Works out how far a player has come in a festa and pays what its points have earned, on its page
 * while it gives something and through the inbox afterwards. A Festa joins a record of the festa,
 * today's or one that she has noted, with her state in the block "festas". Progress goes through
 * store(), which notes record and street steps beside it, so that an earlier round can pay after
 * the tables have changed. comeBack() has to settle old rounds before it begins new ones, and
 * won() calls it before it gives points.
 */
#include "server/rules/Festas.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Inbox.h"
#include "server/rules/Round.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr const char* Block = "festas";
constexpr int64_t PointsForBuilding = 100, BuildingTime = 3600;
// The order counts: read() refuses whatever lies above Read, so another status for a locked
// episode needs a greater number than that.
enum Episode { New = 1, Read = 2, ShortEpisode = 10, ShortPoints = 60 };
enum Invest { Investable = 0, ShortMaterial = 10, ShortProduct = 20, AlreadyMax = 30, NotStart = 40 };

const Value none = Value::list({});

Value mapIn(const Value& map, const char* name) {
    const Value& found = Tables::in(map, name);
    return found.isMap() ? found : Value::map();
}

bool has(const Value& list, std::string_view text) {
    return std::ranges::any_of(list.asList(), [text](const Value& one) { return one.asText() == text; });
}

Value told(const std::vector<Goods::Good>& goods) {
    std::vector<Value> all;
    for (const Goods::Good& good : goods) all.push_back(Value::map({{"catalog_id", good.id}, {"amount", good.amount}}));
    return all;
}

// [["gold", 3000], …]
std::vector<Goods::Good> pairsIn(const Value& list) {
    std::vector<Goods::Good> all;
    for (const Value& pair : list.asList()) all.push_back({std::string(pair[0].asText()), pair[1].asInt64()});
    return all;
}

}

static Value recordOf(std::string_view id) {
    const Value all = Tables::own("festas"), *own = all.find(id);
    return own ? *own : throw std::runtime_error("there is no festa " + std::string(id));
}

// Goes by the record of today; sendRests() takes the other constructor, to pay by a record that
// she has noted.
Festa::Festa(const Call& call, std::string_view id) : Festa(call, id, recordOf(id)) {}

Festa::Festa(const Call& call, std::string_view id, const Value& own) : call_(call), id_(id), own_(own) {
    const Value known = call.block(Block, Value::map()), *state = known.find(id);
    state_ = state ? *state : Value::map();
}

// With all that her points can bring, in case the festa is taken out.
void Festa::store(Value state) {
    // While the festa isn't on, 0 stands for the round, and keeps the next store() from noting
    // another one.
    if (!state.contains("since")) // comeBack alone begins a new round
        state = Tables::isOn(own_) ? Round::of(own_).notedIn(state) : state.with("since", 0);
    // steps() reads state_ as it was before this assignment, so the steps of a past round are
    // carried over from there.
    state_ = state.with("own", own_).with("steps", steps());
    call_.setBlock(Block, call_.block(Block, Value::map()).with(id_, state_));
}

bool Festa::isOver(const char* end) const { return Tables::number(own_, end) <= Clock::now(); }

std::string Festa::running() {
    const Value all = Tables::own("festas");
    for (auto [id, festa] : all.asMap())
        if (Tables::isOn(festa)) return id.string();
    return "";
}

int64_t Festa::unread(const Call& call) {
    const std::string id = running();
    return id.empty() ? 0 : Festa(call, id).unread();
}

void Festa::comeBack(const Call& call, Goods& goods) {
    // Comes before anything is begun anew: beginAnew() takes her points away, and what they have
    // earned is worked out from them.
    sendRests(call);
    // Read after sendRests(), which replaces the record of a gone festa by the name of its points;
    // the inner loop looks for that name. `before` points into this copy, which setBlock leaves
    // alone.
    const Value known = call.block(Block, Value::map()), all = Tables::own("festas");
    for (auto [id, own] : all.asMap()) {
        if (!Tables::isOn(own)) continue;
        const Value* before = known.find(id);
        bool isNew = before && Round::of(own).isAfter(Round::in(*before));
        // What a festa has left that is gone doesn't count for the one in its place.
        for (auto [gone, state] : known.asMap())
            if (!all.contains(gone) && state.contains("points") &&
                Tables::text(state, "points") == Tables::text(own, "points")) {
                // Emptied, so that the next call doesn't find the same points left over and begin
                // the new festa once more.
                call.setBlock(Block, call.block(Block).with(gone.string(), state.with("points", "")));
                before = &state;
                isNew = true;
            }
        if (!before) continue;
        Festa festa(call, id.string());
        if (isNew)
            festa.beginAnew(goods, *before);
        else
            festa.store(Round::of(own).notedIn(*before));
    }
}

// Where its points are something that she keeps, such as gems, they don't pay once more.
void Festa::beginAnew(Goods& goods, const Value& before) {
    // Points and materials that belong to festas go down to nothing. Others stay hers, and then
    // the notes of what they have paid have to stay with them.
    const std::string points = Tables::text(own_, "points");
    std::vector<std::string> things{points};
    for (const Row& resource : rowsOf("festa_resource", "sortPriority")) things.push_back(resource.id);
    for (const std::string& thing : things)
        if (Goods::isForFestas(thing)) goods.take(thing, goods.owned(thing));
    // What isn't named here ends with the round, such as "visited", "plots" and "sites". As
    // "since" is missing, store() notes the round that runs now.
    Value state = Value::map({{"read", Tables::in(before, "read")}});
    // Gems that reached 300 last time still reach 300: if "received" were dropped, the rewards at
    // 100 and 300 would be paid again.
    for (const char* paid : {"received", "product"})
        if (!Goods::isForFestas(points) && before.contains(paid)) state = state.with(paid, before[paid]);
    store(state);
}

// What the catalog lacks by now is still among her things.
int64_t Festa::points() const {
    // Counted from what she owns and not kept in the state. A thing that neither the catalog nor
    // her festa resources know counts 0.
    const std::string id = Tables::text(own_, "points");
    if (Tables::row("catalog", id)) return Goods(call_).owned(id);
    for (const Value& one : call_.block("festa_resources", none).asList())
        if (one["festa_resource_id"].asText() == id) return one["amount"].asInt64();
    return 0;
}

// --- battles

std::optional<Festa> Festa::of(const Call& call, std::string_view section, int64_t begunAt) {
    const Value all = Tables::own("festas");
    for (auto [id, own] : all.asMap()) {
        const Value *sections = own.find("sections"), *pay = sections ? sections->find(section) : nullptr;
        // What matters is when the battle began: one begun at 990 still pays at 1010 if the
        // distribution ends at 1000, as long as the festa is on then.
        if (!pay || !Tables::isOn(own) || begunAt >= Tables::number(own, "distribution_end_at")) continue;
        Festa festa(call, id.string());
        festa.pay_ = *pay;
        return festa;
    }
    return {};
}

// What a row of advantage_chara has for this festa.
std::vector<Value> Festa::moreBy(const Value& row, const char* ids, const char* amounts, const char* name) const {
    std::vector<Value> items;
    for (const auto& [id, amount, level] : Goods::in(row, ids, amounts))
        if (pay_.contains(id)) items.push_back(Value::map({{"catalog_id", id}, {name, amount}}));
    return items;
}

std::vector<Value> Festa::advantages(const Call& call, std::string_view section, int64_t begunAt) {
    std::vector<Value> units;
    const auto festa = of(call, section, begunAt);
    if (!festa) return units;
    for (auto [id, row] : Tables::rows("advantage_chara").asMap()) {
        const auto ratios = festa->moreBy(row, "addRatioCatalogIds", "addRatios", "ratio");
        const auto counts = festa->moreBy(row, "addCountCatalogIds", "addCounts", "count");
        if (!ratios.empty() || !counts.empty())
            units.push_back(Value::map({{"unit_id", id.string()}, {"ratio_items", ratios}, {"count_items", counts}}));
    }
    return units;
}

Festa::Won Festa::won(const Call& call, Goods& goods, const std::vector<std::string>& units) {
    enum { Chest = 1 };
    Won won;
    // Points of an earlier round have to be paid and taken before this battle adds to them.
    comeBack(call, goods);
    const Value *section = call.request.find("section_id"), begun = call.block("game_at");
    const int64_t begunAt = begun.isInteger() ? begun.asInt64() : Clock::now();
    auto festa = section && section->isText() ? of(call, section->asText(), begunAt) : std::nullopt;
    if (!festa) return won;
    // From now on comeBack() and sendRests() find a state with a record to pay by, even if she
    // doesn't open the festa's page.
    festa->store(festa->state_); // she takes part
    for (auto [good, amount] : festa->pay_.asMap())
        won.rewards.push_back(goods.give({good.string(), amount.asInt64()}));
    for (const Value& her : advantages(call, section->asText(), begunAt)) {
        if (!std::ranges::count(units, her["unit_id"].asText())) continue;
        const auto add = [&](const Value& item, int64_t amount) {
            const std::string id(item["catalog_id"].asText());
            if (amount <= 0) return;
            goods.give({id, amount});
            won.treasures.push_back(Value::map({{"catalog_id", id},
                                                {"amount", amount},
                                                {"treasure_type", int(Chest)},
                                                {"advantage_unit_id", her["unit_id"]}}));
        };
        // A percentage of what the section itself pays, rounded down: 30 points at 25 percent add
        // 7. Bonuses of several characters add up and don't multiply.
        for (const Value& item : her["ratio_items"].asList())
            add(item, festa->pay_[item["catalog_id"].asText()].asInt64() * item["ratio"].asInt64() / 100);
        for (const Value& item : her["count_items"].asList()) add(item, item["count"].asInt64());
    }
    return won;
}

bool Festa::visit() {
    if (state_.contains("visited")) return false;
    store(state_.with("visited", true));
    return true;
}

Value Festa::record() const {
    return Value::map({{"festa_id", id_},
                       {"start_at", Tables::number(own_, "start_at")},
                       {"distribution_end_at", Tables::number(own_, "distribution_end_at")},
                       {"end_at", Tables::number(own_, "end_at")}});
}

// --- episodes

std::vector<Festa::Row> Festa::rowsOf(const char* table, const char* order) const {
    std::vector<Row> rows;
    for (auto [id, row] : Tables::rows(table).asMap())
        if (Tables::text(row, "festaId") == id_) rows.push_back({id.string(), &row});
    std::ranges::stable_sort(rows, {}, [order](const Row& row) { return Tables::number(*row.cells, order); });
    return rows;
}

// Each waits for its points and for the one before it. The prologue isn't told of.
Value Festa::episodes() const {
    std::vector<Value> records;
    bool isBeforeRead = true;
    for (const Row& row : rowsOf("festa_scenario", "index")) {
        // A scenario that the record doesn't name gets -1 and is passed over. isBeforeRead stays
        // as it was, so the next one isn't locked by it.
        const int64_t needed = Tables::number(own_["episodes"], row.id.c_str(), -1);
        if (needed < 0) continue;
        const bool isRead = has(Tables::in(state_, "read"), row.id);
        // Lacking points are told before an unread episode ahead. With 150 points, nothing read
        // and 0, 100 and 300 needed, the three are New, ShortEpisode and ShortPoints.
        const int status = isRead ? Read : points() < needed ? ShortPoints : isBeforeRead ? New : ShortEpisode;
        records.push_back(Value::map({{"scenario_id", row.id}, {"required_point", needed}, {"status", status}}));
        isBeforeRead = isRead;
    }
    return records;
}

int64_t Festa::unread() const {
    const Value all = episodes();
    return std::ranges::count_if(all.asList(), [](const Value& one) { return one["status"].asInt64() == New; });
}

std::string Festa::newEpisode() const {
    const Value all = episodes();
    for (const Value& episode : all.asList())
        if (episode["status"].asInt64() == New) return std::string(episode["scenario_id"].asText());
    return "";
}

bool Festa::read(std::string_view episode) {
    const Value all = episodes();
    for (const Value& one : all.asList())
        if (one["scenario_id"].asText() == episode) {
            // Both kinds of Short are refused. Reading again is fine and adds nothing to the list,
            // so an id is put there once.
            if (one["status"].asInt64() > Read) return false;
            std::vector<Value> known(Tables::in(state_, "read").asList().begin(),
                                     Tables::in(state_, "read").asList().end());
            if (one["status"].asInt64() == New) known.emplace_back(episode);
            store(state_.with("read", known));
            return true;
        }
    return false;
}

// --- rewards by points

Value Festa::nextReward() const {
    // The stretch from the last reward she has had to the next one. If nothing is left, `next`
    // stays -1, and no episode can lie in it.
    int64_t before = 0, next = -1;
    Value rewards = none;
    if (isStreet()) {
        const Value now = product();
        before = now["start_festa_point"].asInt64();
        next = now["need_festa_point"].asInt64();
        rewards = now["invest_rewards"];
    } else {
        const std::vector<Value> had = received();
        for (const Value& reward : Tables::in(own_, "rewards").asList()) {
            if (!contains(had, reward["point"])) {
                next = reward["point"].asInt64();
                rewards = told(pairsIn(reward["goods"]));
                break;
            }
            before = reward["point"].asInt64();
        }
    }
    std::vector<Value> opening;
    const Value known = episodes();
    // With rewards at 100 and 300, of which she has had the first, these are unread episodes that
    // need 101 to 300 points.
    for (const Value& one : known.asList())
        if (one["required_point"].asInt64() > before && one["required_point"].asInt64() <= next &&
            one["status"].asInt64() != Read) // in an earlier year
            opening.push_back(one);
    return Value::map({{"point", next}, {"rewards", rewards}, {"festa_scenarios", opening}, {"is_completed", false}});
}

Value Festa::player() const {
    return Value::map({{"festa_id", id_}, {"point", points()}, {"exchanged_point", 0}, {"next_reward", nextReward()}});
}

// The points whose rewards she has had. Accounts from before know how many these are.
std::vector<Value> Festa::received() const {
    // A list holds the points themselves, [100, 300]; a plain number 2 becomes the first two of
    // the rewards as they stand in the record.
    const Value& known = Tables::in(state_, "received");
    if (known.isList()) return {known.asList().begin(), known.asList().end()};
    std::vector<Value> points;
    for (const Value& reward : Tables::in(own_, "rewards").asList())
        if (int64_t(points.size()) < known.asInt64()) points.push_back(reward["point"]);
    return points;
}

// The rewards that wait for her.
std::vector<Value> Festa::earned() const {
    // Rewards are told apart by their points and not by their place, so one added later at 200 is
    // still due to her who has had 300.
    std::vector<Value> rewards;
    const std::vector<Value> had = received();
    const int64_t reached = points();
    for (const Value& reward : Tables::in(own_, "rewards").asList())
        if (reward["point"].asInt64() <= reached && !contains(had, reward["point"])) rewards.push_back(reward);
    return rewards;
}

Value Festa::receive(Goods& goods) {
    std::vector<Value> all, had = received();
    // Afterwards sendRests() pays instead. earned() is worked out once, before the loop gives
    // something that could itself be points.
    if (!isOver("distribution_end_at"))
        for (const Value& reward : earned()) {
            all.push_back(Value::map({{"point", reward["point"]}, {"rewards", goods.give(pairsIn(reward["goods"]))}}));
            had.push_back(reward["point"]);
        }
    store(state_.with("received", had));
    return all;
}

// What points have earned and nobody has fetched goes to the inbox, once the festa's page gives nothing any more. Those
// of an earlier round, or of a festa that is gone, pay by the record as it was. One that is gone pays once: another one
// can have the same points.
void Festa::sendRests(const Call& call) {
    const Value known = call.block(Block, Value::map()), all = Tables::own("festas");
    for (auto [id, state] : known.asMap()) {
        const Value *today = all.find(id), *own = today;
        const Round now = Round::of(today ? *today : Value::map());
        const auto round = Round::in(state);
        // Past is what is gone, or what she has noted of an earlier round. Without a noted round
        // it is past if the one in the tables is still to come, as her points can't be from that.
        const bool isPast = !today || (round ? now.isAfter(round) : now.start > Clock::now());
        const bool isOld = !state.contains("own") && !state.contains("points"); // nothing was noted yet
        // A gone festa that has paid has no "own" left, so this becomes null and the next line
        // passes it over.
        if (isPast && !isOld) own = state.find("own");
        if (!own) continue;
        Festa festa(call, id.text(), *own);
        festa.isPast_ = isPast;
        if (isPast || festa.isOver("distribution_end_at")) festa.sendRest();
        // The name of its points is kept for comeBack(), which has to know them after the record
        // is dropped.
        if (!today)
            call.setBlock(Block, call.block(Block).with(id.string(), festa.state_.without("own").without("steps").with(
                                                                         "points", Tables::text(*own, "points"))));
    }
}

// What a street brings as a whole, from its first level on.
Value Festa::steps() const {
    // A past round goes by what was noted, a running one by the tables. Where these have no rows
    // for the festa any more, the noted ones stay.
    const Value& noted = Tables::in(state_, "steps");
    if (isPast_ && !noted.empty()) return noted;
    std::vector<Value> steps;
    for (const Row& row : isStreet() ? rowsOf("festa_product", "level") : std::vector<Row>())
        steps.push_back(*row.cells);
    return steps.empty() ? noted : steps;
}

void Festa::sendRest() {
    std::vector<Goods::Good> rest;
    const auto add = [&rest](const std::vector<Goods::Good>& goods) {
        rest.insert(rest.end(), goods.begin(), goods.end());
    };
    std::vector<Value> had = received();
    for (const Value& reward : earned()) {
        add(pairsIn(reward["goods"]));
        had.push_back(reward["point"]);
    }
    // Levels count from 1: steps[product - 1] has the points that lead on from her level, and
    // steps[product] what the next level brings. At level 1 with 500 points, and 200 and 600
    // needed, she gets level 2 and stops there. Points aren't used up.
    auto product = size_t(Tables::number(state_, "product", 1));
    const Value steps = this->steps();
    for (; product < steps.size() && Tables::number(steps[product - 1], "needPoint") <= points(); ++product)
        add(Goods::in(steps[product], "catalogIds", "counts"));
    if (rest.empty() && state_.contains("own")) return; // else it is noted now
    store(state_.with("received", had).with("product", int64_t(product)));
    const Value *festa = Tables::row("festa", id_),
                *name = festa ? Tables::row("festa_message", Tables::text(*festa, "name")) : nullptr;
    const std::string message = (name ? Tables::text(*name, "jp") : "まつり") + "の報酬です";
    for (const Goods::Good& good : rest) Inbox::put(call_, good.id, good.amount, message);
}

// --- a street

bool Festa::isStreet() const { return own_.contains("street"); }

// Null where the plot has no such level. The answer points into `all`, which must outlive it.
const Festa::Row* Festa::levelOf(const std::vector<Row>& all, int64_t plot, int64_t level) const {
    for (const Row& row : all)
        if (Tables::number(*row.cells, "facilityNumber") == plot && Tables::number(*row.cells, "level") == level)
            return &row;
    return nullptr;
}

int64_t Festa::investStatus(const std::vector<Row>& all, const Row& facility) const {
    // The first hurdle found is the one told, and the building time comes before the rest. The
    // price is in the row of the level she has, while "investCondition" is in the row of the next
    // one.
    const int64_t plot = Tables::number(*facility.cells, "facilityNumber");
    if (Tables::number(mapIn(state_, "sites"), std::to_string(plot).c_str()) > Clock::now()) return NotStart;
    const Row* next = levelOf(all, plot, Tables::number(*facility.cells, "level") + 1);
    if (!next) return AlreadyMax;
    if (Tables::number(state_, "product", 1) < Tables::number(*next->cells, "investCondition")) return ShortProduct;
    for (const auto& [id, amount, level] : Goods::in(*facility.cells, "needResourceIds", "needResourceAmounts"))
        if (Goods(call_).owned(id) < amount) return ShortMaterial;
    return Investable;
}

Value Festa::facilities() const {
    if (!isStreet()) return none;
    const auto all = rowsOf("festa_facility", "facilityNumber");
    const Value plots = mapIn(state_, "plots");
    const Value sites = mapIn(state_, "sites");
    std::vector<Value> records;
    for (const Row& first : all) {
        if (Tables::number(*first.cells, "level") != 1) continue;
        const int64_t plot = Tables::number(*first.cells, "facilityNumber");
        const std::string number = std::to_string(plot);
        const Row* facility = nullptr; // the last one, if she has built more than there is now
        // Goes down until a row is there: built up to 5 where the table ends at 3, she gets 3.
        // Level 1 is known to exist, which ends the loop.
        for (int64_t level = Tables::number(plots, number.c_str(), 1); !facility; --level)
            facility = levelOf(all, plot, level);
        const Row* next = levelOf(all, plot, Tables::number(*facility->cells, "level") + 1);
        std::vector<Value> needs;
        for (const auto& [id, amount, level] : Goods::in(*facility->cells, "needResourceIds", "needResourceAmounts"))
            needs.push_back(Value::map({{"festa_resource_id", id}, {"amount", amount}}));
        records.push_back(
            Value::map({{"facility_id", facility->id},
                        {"invest_rewards", next ? told(Goods::in(*next->cells, "catalogIds", "counts")) : none},
                        {"invest_status", investStatus(all, *facility)},
                        {"need_festa_resources", needs},
                        {"release_time", Tables::number(sites, number.c_str())}}));
    }
    return records;
}

std::optional<Value> Festa::invest(Goods& goods, std::string_view facility) {
    const auto all = rowsOf("festa_facility", "facilityNumber");
    const Value now = facilities();
    const auto row = std::ranges::find(all, facility, &Row::id);
    // The facility has to be the level at which its plot stands now. Rows of other levels are in
    // the table as well, and would let her jump ahead or build one again.
    const bool isThere = std::ranges::any_of(
        now.asList(), [facility](const Value& one) { return one["facility_id"].asText() == facility; });
    if (row == all.end() || !isThere || isOver("end_at") || investStatus(all, *row) != Investable) return {};
    for (const auto& [id, amount, level] : Goods::in(*row->cells, "needResourceIds", "needResourceAmounts"))
        goods.take(id, amount);
    const int64_t plot = Tables::number(*row->cells, "facilityNumber");
    const int64_t level = Tables::number(*row->cells, "level") + 1;
    const std::string number = std::to_string(plot);
    const Row* next = levelOf(all, plot, level);
    const Value plots = mapIn(state_, "plots");
    store(state_.with("plots", plots.with(number, level)));
    // If the level just bought is the highest, investStatus() answers NotStart until this time has
    // come and AlreadyMax afterwards.
    if (!levelOf(all, plot, level + 1)) { // the last one takes its time
        const Value sites = mapIn(state_, "sites");
        store(state_.with("sites", sites.with(number, Clock::now() + BuildingTime)));
    }
    // Going from level 1 to 2 brings 200. These points come on top and aren't part of the answer,
    // which holds the goods of the new level.
    goods.give({Tables::text(own_, "points"), PointsForBuilding * level});
    return goods.give(Goods::in(*next->cells, "catalogIds", "counts"));
}

Value Festa::product() const {
    if (!isStreet()) return {};
    const auto all = rowsOf("festa_product", "level");
    const size_t level = std::min(size_t(Tables::number(state_, "product", 1)), all.size());
    const bool hasNext = level < all.size();
    const Value& row = *all.at(level - 1).cells;
    // With 200 and 600 needed for levels 2 and 3, level 2 reaches from 200 to 600. On the last
    // level the need is -1, by which investAll() knows that nothing follows.
    return Value::map({{"product_id", all[level - 1].id},
                       {"invest_rewards", hasNext ? told(Goods::in(*all[level].cells, "catalogIds", "counts")) : none},
                       {"invest_status", int(hasNext ? Investable : AlreadyMax)},
                       {"start_festa_point", level > 1 ? Tables::number(*all[level - 2].cells, "needPoint") : 0},
                       {"need_festa_point", hasNext ? Tables::number(row, "needPoint") : -1}});
}

std::optional<Value> Festa::investAll(Goods& goods) {
    const Value now = product();
    const int64_t needed = now["need_festa_point"].asInt64();
    // Points are compared and not taken, so each "needPoint" counts from 0 and not from the level
    // before.
    if (needed < 0 || points() < needed || isOver("distribution_end_at")) return {};
    const auto all = rowsOf("festa_product", "level");
    const int64_t level = Tables::number(state_, "product", 1);
    store(state_.with("product", level + 1));
    return goods.give(Goods::in(*all.at(size_t(level)).cells, "catalogIds", "counts"));
}

}
