// Gachas and what stands beside them. content/server/gacha.json has the offers as get_list answers them.
#include "server/rules/Gacha.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Missions.h"
#include "server/rules/Round.h"
#include "server/rules/Tutorial.h"
#include <algorithm>
#include <random>
#include <set>

namespace server {

using base::Value;

namespace {

// The status of an answer. It has nothing to do with the status of an offer, which is the enum
// below.
enum Status { Done = 0, Refused = 1 };
// The status of an offer that can be drawn from. Offers with another one are listed too, but
// findOffer() passes over them.
enum Shown { Begun = 20 };
const Value none = Value::list({});

std::string textOf(const Value& map, const char* key) { return Tables::text(map, key); }

int64_t random(int64_t below) {
    // Seeded once and then kept for all draws. The argument has to be at least 1, as the range is
    // from 0 to one less than it.
    static std::mt19937_64 engine{std::random_device{}()};
    return std::uniform_int_distribution<int64_t>(0, below - 1)(engine);
}

// --- the player's rank: how many gems she has put into gachas

Value rankOf(const Call& call) {
    const Value steps = Tables::own("gacha")["ranks"];
    const int64_t gem = call.block("gacha_gem", 0).asInt64();
    int64_t rank = 0, from = 0, next = 0;
    // The steps have to ascend, as the loop ends at the first one she hasn't reached. With steps
    // of 0, 100 and 300 and 150 gems the rank is 2, from 100 to 300. Past the last step both
    // bounds are that step.
    for (const Value& step : steps.asList()) {
        next = step.asInt64();
        if (next > gem) break;
        from = next;
        rank++;
    }
    return Value::map(
        {{"rank", rank}, {"gem", gem}, {"current_rank_gem", from}, {"next_rank_gem", std::max(next, from)}});
}

// The row of the highest rank that isn't above the player's; the lowest one where there is none.
std::pair<std::string, Value> machineOf(const std::string& group, int64_t rank) {
    std::pair<std::string, Value> found;
    int64_t best = -1;
    for (auto [id, row] : Tables::rows(group).asMap()) {
        const int64_t own = Tables::number(row, "rank");
        // The first row is taken whatever its rank, so there is something to fall back on. Later
        // rows replace it only if they are within her rank and higher than the best so far. For
        // rows of 1, 3 and 5 and a rank of 4, that gives 1 and then 3.
        if (found.first.empty() || (own <= rank && own > best)) found = {id.string(), row};
        if (own <= rank) best = std::max(best, own);
    }
    if (found.first.empty()) throw std::runtime_error("the gacha \"" + group + "\" has no machine");
    return found;
}

// --- what a gacha gives

struct Prize {
    // The key of the row as a number. Boxes remember by it what is taken, and answers list it in
    // prize_ids.
    int64_t id;
    Value row;
    int64_t rarity() const { return Tables::number(row, "rarity"); }
    std::string good() const { return textOf(row, "catalogId"); }
};

std::vector<Prize> prizesIn(const Value& rows) {
    std::vector<Prize> all;
    // The keys have to be numbers, as stoll throws on anything else.
    for (auto [id, prize] : rows.asMap()) all.push_back({std::stoll(id.string()), prize});
    return all;
}

std::vector<Prize> prizesOf(const std::string& group) {
    const Value* row = Tables::row("gacha_group", group);
    // A group without a row has no prizes, which lot() refuses.
    return row ? prizesIn(Tables::rows(textOf(*row, "prize"))) : std::vector<Prize>();
}

// In draw() this is the weight of each single prize, not of the rarity as a whole. With weights of
// 90 and 10, two prizes of rarity 2 and one of rarity 4, the rare one comes 10 times in 190.
// isDrawnBy() reads the same numbers as shares of a rarity instead. A rarity without a case weighs
// nothing.
int64_t weightOf(const Value& machine, int64_t rarity) {
    switch (rarity) {
    case 2: return Tables::number(machine, "rarity2Weight");
    case 3: return Tables::number(machine, "rarity3Weight");
    case 4: return Tables::number(machine, "rarity4Weight");
    case 10: return Tables::number(machine, "pickupWeight");
    default: return 0;
    }
}

// The last of several is at least as rare as promised, where there is such a prize.
std::vector<Prize> draw(const std::vector<Prize>& prizes, const Value& machine, int64_t count, int64_t guaranteed) {
    std::vector<Prize> drawn;
    for (int64_t i = 0; i < count; i++) {
        // Only the last draw is bound by the guarantee. The others have a least rarity of 0.
        const int64_t least = i == count - 1 ? guaranteed : 0;
        // Where no prize is rare enough, the promise is dropped for this draw. Otherwise all
        // weights would be 0.
        const bool isPromised = std::ranges::any_of(prizes, [&](const Prize& p) { return p.rarity() >= least; });
        auto weight = [&](const Prize& prize) {
            return isPromised && prize.rarity() < least ? 0 : weightOf(machine, prize.rarity());
        };
        int64_t total = 0;
        for (const Prize& prize : prizes) total += weight(prize);
        // What is given if all weights are 0. It also means that prizes mustn't be empty, which
        // lot() sees to before it pays.
        const Prize* found = &prizes.front();
        if (total > 0) {
            // Each weight is taken off until the rest falls below 0. For weights of 90, 90 and 10
            // and a random 185 the rest goes to 95, 5 and -5, so it is the third. A weight of 0
            // can't be hit.
            int64_t left = random(total);
            for (const Prize& prize : prizes)
                if ((left -= weight(prize)) < 0) {
                    found = &prize;
                    break;
                }
        }
        drawn.push_back(*found);
    }
    return drawn;
}

// Each once.
std::vector<Prize> takeFromBox(std::vector<Prize> prizes, int64_t count) {
    // Shuffles only the first places, each with one from itself to the end, so no prize comes
    // twice. The count mustn't be above the number of prizes, or this would run past the end;
    // lot() tests that first.
    for (size_t i = 0; i < size_t(count); i++)
        std::swap(prizes[i], prizes[i + size_t(random(int64_t(prizes.size() - i)))]);
    prizes.resize(size_t(count));
    return prizes;
}

// One that comes back is full again; one that begins or ends later than she was told isn't.
bool isSameRound(const Value& known, const Value& offer) {
    // A note without a round of its own is treated as belonging to the present one.
    const Round now = Round::of(offer), round = Round::in(known).value_or(now);
    if (offer.contains("start_at")) return !now.isAfter(round);
    // For an offer without a start, a changed end alone doesn't fill the box. If the note says
    // until 100 and the offer until 200, it is the same round at 90 and a new one at 110.
    return now.end == round.end || Clock::now() < round.end;
}

// {"gch_box": {"since": 17…, "until": 17…, "taken": [1, 3]}}
std::vector<Value> takenFromBox(const Call& call, const Value& offer) {
    const std::string group = textOf(offer, "gacha_group_id");
    const Value boxes = call.block("gacha_boxes", Value::map()), *own = boxes.find(group);
    // What was taken in an earlier round doesn't count, so the box is full again without anything
    // being erased.
    if (!own || !own->isMap() || !isSameRound(*own, offer)) return {};
    // The dates of the offer are written down as soon as they differ from the note, even if she
    // only looks at the list. An unchanged round stores nothing.
    if (const Value noted = Round::of(offer).notedIn(*own); !Value::alike(noted, *own))
        call.setBlock("gacha_boxes", boxes.with(group, noted));
    const Value& taken = (*own)["taken"];
    return {taken.asList().begin(), taken.asList().end()};
}

std::vector<Prize> leftInBox(const Call& call, const Value& offer) {
    const Value taken = takenFromBox(call, offer);
    std::vector<Prize> prizes = prizesOf(textOf(offer, "gacha_group_id"));
    std::erase_if(prizes, [&](const Prize& prize) { return contains(taken, prize.id); });
    return prizes;
}

// --- the offers

bool isDiscountUsed(const Call& call, const std::string& group) {
    const Value days = call.block("gacha_discounts", Value::map());
    const Value* day = days.find(group);
    // The noted day is the one on which pay() took the discount. Where nothing is noted for the
    // group, it is still to be had.
    return day && day->asInt64() == Clock::todayAfter(day->asInt64());
}

bool ownsAllPrizes(const Call& call, const std::string& group) {
    const Goods goods(call);
    // A group without prizes counts as complete, as all_of is true for an empty list.
    return std::ranges::all_of(prizesOf(group), [&](const Prize& p) { return goods.owned(p.good()) > 0; });
}

// Gems are for what she lacks. Where they are the only price it stays, as the page has to have a button.
Value withoutGemPrice(const Value& header, const char* name) {
    const Value* lot = header.find(name);
    if (!lot || !(*lot)["cost"].contains("gem") || !(*lot)["cost"].contains("ticket")) return header;
    // Taking the price out of the offer also stops the payment, since lotOf() looks up prices in
    // this same offer.
    return header.with(name, lot->with("cost", (*lot)["cost"].without("gem")));
}

// As it stands for this player; null where she can't have it now.
Value offerTo(const Call& call, Value header) {
    if (!Tables::isOn(header)) return {};
    const std::string group = textOf(header, "gacha_group_id"), type = textOf(header, "type");
    if (type == "tutorial" && !call.block("gacha_tutorial").isNull()) return {};
    // The rank is put into the offer, and the draw later picks its machine by that number. So the
    // machine named here and the one drawn with follow from one rank.
    const int64_t rank = rankOf(call)["rank"].asInt64();
    header = header.with("gacha_machine_id", machineOf(group, rank).first)
                 .with("rank", rank)
                 .with("is_new", !contains(call.block("any_olders", none), group));
    // Without this entry lotOf() falls back to the price of a single one.
    if (header.contains("discount") && isDiscountUsed(call, group)) header = header.without("discount");
    // The header still has its start_at here, which isSameRound() needs to tell whether the box is
    // full again.
    if (type == "box") header = header.with("remain_count_in_gacha", int64_t(leftInBox(call, header).size()));
    if (type == "season") header = header.with("have_everything_for_prize", ownsAllPrizes(call, group));
    if (type == "accessory" && ownsAllPrizes(call, group))
        for (const char* lot : {"single", "bulk"}) header = withoutGemPrice(header, lot);
    return header;
}

bool isOpen(const Value& offer) { return offer["status"].asInt64() == Begun; }

std::vector<Value> offersTo(const Call& call) {
    std::vector<Value> offers;
    for (const Value& header : Tables::own("gacha")["headers"].asList()) {
        const std::string name = "the gacha \"" + textOf(header, "gacha_group_id") + "\"";
        // start_at is dropped only now, after offerTo() has used it. findOffer() keeps it, as a
        // draw from a box has to note the round.
        if (const Value offer = call.part(name, [&] { return offerTo(call, header); }); !offer.isNull())
            offers.push_back(offer.without("start_at"));
    }
    return offers;
}

bool hasFirstGacha(const Call& call) {
    return std::ranges::any_of(offersTo(call),
                               [](const Value& offer) { return textOf(offer, "type") == "tutorial" && isOpen(offer); });
}

std::optional<Value> findOffer(const Call& call) {
    const Value group = call.request["gacha_group_id"];
    for (const Value& header : Tables::own("gacha")["headers"].asList()) {
        // The search goes on after a match that is closed or not for her, so a later header of the
        // same group can still be found.
        if (!Value::alike(header["gacha_group_id"], group)) continue;
        // A draw passes the same conditions as the list, so what isn't offered to her can't be
        // drawn by naming its group.
        const Value offer = offerTo(call, header);
        if (!offer.isNull() && isOpen(offer)) return offer;
    }
    return {};
}

// {"gch_again": {"offer": {…}, "group": {…}, "machine": {…}, "prizes": {"1": {…}}}}: what the device can draw again and
// again, as the last list had it. Somebody may pack before she has made up her mind.
constexpr const char* Promised = "gacha_promised";

Value promiseOf(const Value& offer) {
    const std::string id = textOf(offer, "gacha_group_id"), type = textOf(offer, "type");
    const Value* group = Tables::row("gacha_group", id);
    // Other types are drawn here and not by the device, so there is nothing to promise. The empty
    // map that stands for no offer ends here too.
    if (!group || (type != "retry" && type != "tutorial")) return {};
    // Whole rows are stored, not their ids, so the draw can be checked against what the device had
    // even if the tables have changed since.
    return Value::map({{"offer", offer},
                       {"group", *group},
                       {"machine", machineOf(id, offer["rank"].asInt64()).second},
                       {"prizes", Tables::rows(textOf(*group, "prize"))}});
}

// The offer that she has drawn from. Nothing is noted after a draw, nor by the version before: then today's counts.
Value promisedTo(const Call& call, std::string_view type) {
    const Value all = call.block(Promised, Value::map()), *noted = all.find(textOf(call.request, "gacha_group_id"));
    // A noted promise goes before the present offer, even if that one has closed in the meantime.
    const Value promise = noted ? *noted : promiseOf(findOffer(call).value_or(Value::map()));
    // The type has to fit, so that a promise for the tutorial can't be redeemed as a retry, nor
    // the other way round.
    return promise.isNull() || textOf(promise["offer"], "type") != type ? Value() : promise;
}

Value getList(Call& call) {
    const std::vector<Value> offers = offersTo(call);
    Value::Map promised;
    for (const Value& offer : offers)
        if (const Value promise = isOpen(offer) ? promiseOf(offer) : Value(); !promise.isNull())
            promised.set(textOf(offer, "gacha_group_id"), promise);
    // The block is replaced as a whole, so promises for offers that have left the list go with it.
    // An unchanged list writes nothing.
    if (!Value::alike(promised, call.block(Promised, Value::map()))) call.setBlock(Promised, promised);

    std::vector<Value> exchanges;
    for (const Value& exchange : Tables::own("gacha")["exchange_headers"].asList())
        if (Tables::isOn(exchange))
            exchanges.push_back(
                exchange.with("is_new", !contains(call.block("any_olders", none), exchange["gexch_id"])));
    return Value::map({{"headers", offers}, {"exchange_headers", exchanges}, {"gacha_rank", rankOf(call)}});
}

// --- paying

struct Lot {
    std::string good; // that is paid
    int64_t price = 0, count = 0;
    bool isDiscounted = false;
};

// The device chooses by the same rule: a discount counts where it has a price in what is paid.
std::optional<Lot> lotOf(const Call& call, const Value& offer, const Value& group) {
    const std::string lotCase = textOf(call.request, "lot_case"), costCase = textOf(call.request, "cost_case");
    // A promo ticket costs one piece, whatever the lot_case says, and brings as many as a single
    // lot has.
    if (costCase == "promo_ticket") {
        const Value* lot = offer.find("single");
        if (!lot || textOf(group, "promoTicketId").empty()) return {};
        return Lot{textOf(group, "promoTicketId"), 1, (*lot)["lot_count"].asInt64()};
    }
    // Gives nothing if the offer has no such lot or the lot has no price in what she pays with.
    // Callers take that as a refusal or try the next one.
    auto priced = [&](const char* name) -> std::optional<Lot> {
        const Value* lot = offer.find(name);
        const Value* cost = lot ? (*lot)["cost"].find(costCase) : nullptr;
        if (!cost || cost->isNull()) return {};
        return Lot{std::string((*cost)["catalog_id"].asText()), (*cost)["amount"].asInt64(),
                   (*lot)["lot_count"].asInt64()};
    };
    // Bulk is settled before the discount is looked at, so a discount never applies to it.
    if (lotCase == "bulk") return priced("bulk");
    if (auto discounted = priced("discount")) {
        discounted->isDiscounted = true;
        return discounted;
    }
    return priced("single");
}

bool pay(const Call& call, Goods& goods, const Value& offer, const Lot& lot) {
    // Nothing is noted unless the price was really taken, so a failed payment uses up no discount
    // and adds nothing to the rank.
    if (!goods.take(lot.good, lot.price)) return false;
    // Gems that are spent here are what rankOf() counts. giveAll() asks for the rank afterwards,
    // so its answer has the new one.
    if (lot.good == "gem") call.setBlock("gacha_gem", call.block("gacha_gem", 0).asInt64() + lot.price);
    if (lot.isDiscounted)
        call.setBlock(
            "gacha_discounts",
            call.block("gacha_discounts", Value::map()).with(textOf(offer, "gacha_group_id"), Clock::today()));
    return true;
}

// --- giving

// What comes along, for each one or for duplicates, as the gacha has it.
Value withAttachment(Goods& goods, const Value& group, const Prize& prize, const Value& reward) {
    enum { WhenDuplicate = 1, Always = 10 };
    const int64_t behaviour = Tables::number(group, "attachmentBehavior");
    const Value *ids = prize.row.find("primaryAttachmentCatalogIds"),
                *ratios = prize.row.find("primaryAttachmentRatios");
    // The reward has to be given before this is asked, as it is the reward that tells whether it
    // was a duplicate.
    if (behaviour != Always && !(behaviour == WhenDuplicate && reward.contains("is_duplicated"))) return reward;
    if (!ids || !ratios || ids->empty()) return reward;
    int64_t total = 0;
    for (const Value& ratio : ratios->asList()) total += ratio.asInt64();
    // random() needs at least 1, so a total of 0 doesn't draw. The rest then stays at 0, and with
    // ratios of 0 the loop below goes on to the last id.
    int64_t left = total > 0 ? random(total) : 0;
    // For ratios of 30 and 70 and a rest of 40, the first leaves 10, so the second is taken. The
    // last id needs no test of its own, as the loop stops there.
    size_t at = 0;
    while (at + 1 < ids->size() && (left -= (*ratios)[at].asInt64()) >= 0) at++;
    if (!Tables::row("catalog", (*ids)[at].asText())) return reward; // taken out since she has drawn
    const Value item = goods.give({std::string((*ids)[at].asText())});
    return reward.with("attachment_item", item.without("level"));
}

Value giveAll(Call& call, Goods& goods, const Value& group, const std::vector<Prize>& prizes) {
    std::vector<Value> rewards, ids;
    for (const Prize& prize : prizes) {
        const Value reward = goods.give({prize.good(), 1, Tables::number(prize.row, "level")});
        rewards.push_back(withAttachment(goods, group, prize, reward));
        ids.emplace_back(prize.id);
    }
    // Counts the prizes and not the draws: a bulk of ten counts ten times.
    Missions::happened(call, Missions::Drawn, int64_t(prizes.size()));
    Value inventory = goods.inventory();
    if (constexpr auto lesson = "main_viewGacha";
        Tutorial::isAt(call, lesson) && !hasFirstGacha(call)) { // the last one
        Tutorial::finish(call, goods, lesson);
        // Read once more, since finishing the lesson comes after the first reading.
        inventory = Tutorial::tell(call, goods.inventory());
    }
    return Value::map({{"status", int(Done)},
                       {"detail", Value::map({{"gacha_rank", rankOf(call)},
                                              {"inventory", inventory},
                                              {"resource", goods.resource()},
                                              {"prize_ids", ids},
                                              {"rewards", rewards}})}});
}

const Value refusal = Value::map({{"status", int(Refused)}});

Value lot(Call& call) {
    const auto offer = findOffer(call);
    if (!offer) return refusal;
    const std::string id = textOf(*offer, "gacha_group_id"), type = textOf(*offer, "type");
    const Value* group = Tables::row("gacha_group", id);
    const auto lot = group ? lotOf(call, *offer, *group) : std::nullopt;
    const bool isBox = type == "box";
    // A box offers only what is left in it, the others all their prizes each time.
    const std::vector<Prize> prizes = isBox ? leftInBox(call, *offer) : prizesOf(id);
    // Tutorial and retry are drawn by the device and have requests of their own, which check them
    // against the promise.
    if (!lot || type == "tutorial" || type == "retry" || prizes.empty()) return refusal;
    // A box with fewer prizes than the lot has is refused as a whole. She never pays for ten and
    // gets seven.
    if (isBox && int64_t(prizes.size()) < lot->count) return refusal;
    Goods goods(call);
    // All other grounds for refusing come before this, as nothing gives the price back.
    if (!pay(call, goods, *offer, *lot)) return refusal;

    if (!isBox) {
        // A lot of one has no guarantee; otherwise its only draw would be the last one and always
        // be rare.
        const int64_t guaranteed = lot->count > 1 ? Tables::number(*offer, "bulk_guarantee_rarity") : 0;
        // The rank in the offer is from before the payment, so the gems spent on this draw can't
        // bring a better machine for it.
        return giveAll(call, goods, *group,
                       draw(prizes, machineOf(id, (*offer)["rank"].asInt64()).second, lot->count, guaranteed));
    }
    const std::vector<Prize> drawn = takeFromBox(prizes, lot->count);
    std::vector<Value> taken = takenFromBox(call, *offer);
    // Added to what was taken before in this round: [1, 3] and a drawn 5 become [1, 3, 5]. In a
    // new round the list begins empty.
    for (const Prize& prize : drawn) taken.emplace_back(prize.id);
    const Value box = Round::of(*offer).notedIn(Value::map({{"taken", taken}}));
    call.setBlock("gacha_boxes", call.block("gacha_boxes", Value::map()).with(id, box));
    return giveAll(call, goods, *group, drawn);
}

// What the device has drawn. None where it can't have drawn that, or where one of these is gone from the world.
std::optional<std::vector<Prize>> drawnFrom(const Value& promise, const Value& ids, int64_t count) {
    const std::vector<Prize> prizes = prizesIn(promise["prizes"]);
    std::vector<Prize> drawn;
    for (const Value& id : ids.asList()) {
        // The device names prizes by their catalog id and not by their number. The same one may
        // come several times here; only isDrawnBy() asks for different ones.
        const auto found = std::ranges::find(prizes, std::string(id.asText()), &Prize::good);
        if (found == prizes.end() || !Tables::row("catalog", found->good())) return {};
        drawn.push_back(*found);
    }
    return int64_t(drawn.size()) == count ? std::optional(drawn) : std::nullopt;
}

Value fixRetryLot(Call& call) {
    const Value promise = promisedTo(call, "retry");
    if (promise.isNull()) return refusal;
    const std::string id = textOf(call.request, "gacha_group_id");
    const Value &group = promise["group"], &offer = promise["offer"];
    // The promise may be older than today's discount. If that was used since, it is taken out
    // here, so she pays the normal price.
    const auto lot = lotOf(call, isDiscountUsed(call, id) ? offer.without("discount") : offer, group);
    const auto drawn = lot ? drawnFrom(promise, call.request["catalog_ids"], lot->count) : std::nullopt;
    Goods goods(call);
    // The payment comes last, so a draw that doesn't fit the promise costs nothing and leaves the
    // promise in place.
    if (!drawn || !pay(call, goods, offer, *lot)) return refusal;
    call.setBlock(Promised, call.block(Promised, Value::map()).without(id)); // the next one goes by the next list
    return giveAll(call, goods, group, *drawn);
}

// Where a machine says how many of each rarity come, the device has drawn so many, and each prize once.
bool isDrawnBy(const Value& machine, const std::vector<Prize>& drawn) {
    const Value* isCounted = machine.find("isSpecifyCount");
    if (!isCounted || !isCounted->asBool()) return true;
    std::vector<int64_t> rarities, wanted;
    std::set<int64_t> different;
    for (const Prize& prize : drawn) {
        rarities.push_back(prize.rarity());
        different.insert(prize.id);
    }
    int64_t total = 0, passed = 0;
    for (const int64_t rarity : {2, 3, 4, 10}) total += weightOf(machine, rarity);
    // The weights are shares, and the running sum is rounded rather than each share, so the counts
    // add up to the number drawn. For weights of 70, 20, 10 and 0 and ten drawn, the sums of 70,
    // 90 and 100 end at 7, 9 and 10, which makes 7, 2 and 1. A half is rounded down: 70 of 100
    // with five drawn is 3.5 and gives 3.
    for (const int64_t rarity : {2, 3, 4, 10}) {
        passed += weightOf(machine, rarity);
        while (int64_t(wanted.size()) < int64_t(drawn.size()) &&
               (2 * int64_t(wanted.size()) + 1) * total < 2 * passed * int64_t(drawn.size()))
            wanted.push_back(rarity);
    }
    // wanted is built in ascending order, so the drawn ones are sorted before the two are
    // compared.
    std::ranges::sort(rarities);
    return rarities == wanted && different.size() == drawn.size();
}

// Once.
Value lotInTutorial(Call& call) {
    const Value promise = promisedTo(call, "tutorial");
    // The noted promise may still be there after the draw, so it is this block that keeps it from
    // being drawn twice.
    if (promise.isNull() || !call.block("gacha_tutorial").isNull()) return refusal;
    const Value &bulk = promise["offer"]["bulk"], &price = bulk["cost"]["ticket"];
    const auto drawn = drawnFrom(promise, call.request["unit_ids"], bulk["lot_count"].asInt64());
    Goods goods(call);
    // take() is last in the condition, so the ticket goes only for a draw that has passed every
    // test.
    if (!drawn || !isDrawnBy(promise["machine"], *drawn) ||
        !goods.take(std::string(price["catalog_id"].asText()), price["amount"].asInt64()))
        return refusal;
    // This has to come before giveAll(), which asks whether a first gacha is still open.
    call.setBlock("gacha_tutorial", true); // it was the only one, so the lesson ends
    const Value detail = giveAll(call, goods, promise["group"], *drawn)["detail"];
    return Value::map({{"status", int(Done)},
                       {"inventory", Tutorial::tell(call, goods.inventory())},
                       {"rewards", detail["rewards"]}});
}

// --- exchanges

Value exchange(Call& call) {
    const std::string id = textOf(call.request, "gexch_id"), wanted = textOf(call.request, "catalog_id");
    const Value headers = Tables::own("gacha")["exchange_headers"];
    const bool isOpen = std::ranges::any_of(headers.asList(), [&](const Value& header) {
        return header["gexch_id"].asText() == id && header["end_at"].asInt64() > Clock::now();
    });
    const Value* row = isOpen ? Tables::row("gacha_exchange", id) : nullptr;
    // Here a refusal is thrown and not answered with a status, as for all other grounds in this
    // method.
    if (!row) throw Refusal{Session};
    for (auto [number, prize] : Tables::rows(textOf(*row, "prize")).asMap()) {
        if (textOf(prize, "catalogId") != wanted) continue;
        Goods goods(call);
        // Something she owns already is refused before the price is touched. Leaving the loop
        // leads to the refusal at the end, so no later row for the same thing is tried.
        if (goods.owned(wanted) || !goods.take(textOf(prize, "costId"), Tables::number(prize, "costAmount"))) break;
        const std::vector<Value> rewards{goods.give({wanted})}; // the device knows itself what comes with it
        const Value *ids = prize.find("attachmentCatalogIds"), *amounts = prize.find("attachmentAmounts");
        // The two lists go by the same index. Where one is longer, the rest of it is ignored.
        for (size_t i = 0; ids && amounts && i < std::min(ids->size(), amounts->size()); i++)
            goods.give({std::string((*ids)[i].asText()), (*amounts)[i].asInt64()});
        Missions::happened(call, Missions::Exchanged);
        return Value::map({{"inventory", goods.inventory()}, {"resource", goods.resource()}, {"rewards", rewards}});
    }
    throw Refusal{Session};
}

Value setAnyOlder(Call& call) {
    const Value known = call.block("any_olders", none);
    std::vector<Value> all(known.asList().begin(), known.asList().end());
    // Tested against the list as it grows, so an id that the request has twice is added once.
    // Gacha groups and exchanges share this block, and is_new is worked out from it for both.
    for (const Value& id : call.request["any_ids"].asList())
        if (!contains(all, id)) all.push_back(id);
    call.setBlock("any_olders", all);
    return Value::map();
}

const Endpoints endpoints{{"api/v2/gacha3/get_list", getList},          {"api/v2/gacha3/lot", lot},
                          {"api/v2/gacha3/fix_retry_lot", fixRetryLot}, {"api/v2/tutorial/gacha_lot", lotInTutorial},
                          {"api/v2/gacha/exchange", exchange},          {"api/v2/user/set_any_older", setAnyOlder}};

}

int64_t Gacha::news(const Call& call) {
    // Goes by the offers as this player gets them. Those that are listed but can't be drawn from
    // yet don't count, and neither do exchanges.
    return std::ranges::count_if(offersTo(call),
                                 [](const Value& offer) { return offer["is_new"].asBool() && isOpen(offer); });
}

}
