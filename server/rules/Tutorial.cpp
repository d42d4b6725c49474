/*
 * Moves players forward along two chains of lessons, main and frontier, whose rows share one table
 * and are told apart by the prefix of their ids. Steps told by the device, finished lessons and
 * cleared hexes all come down to reach, which compares step numbers, gives the gifts in between
 * and writes id, number and flags into the account's "tutorial_progress". It never leads back.
 * putRight takes the same way for accounts whose lesson is gone, then opens missing flags and
 * hands out what a lesson needs.
 */
#include "server/rules/Tutorial.h"
#include "server/Command.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Outfit.h"
#include "server/rules/Upkeep.h"
#include <algorithm>
#include <functional>

namespace server {

using base::Value;

namespace {

// "main" or "frontier", as the account names them, and how their rows begin.
struct Chain {
    // The first two are keys in the account's "tutorial_progress"; the prefix picks the chain's
    // rows out of the table, and has to be checked wherever step numbers are compared.
    const char *id, *step, *prefix;
};
constexpr Chain mainChain{"main_id", "main_step", "main_"}, frontierChain{"frontier_id", "frontier_step", "fro_"};

// What the player can do from this step on, as content/server/unlocks.json tells: the numbers of its flags.
std::vector<Value> flagsAt(const Chain& chain, int64_t reached, const Value& known) {
    // Starts from what the account has, so flags are only ever added. Both chains keep theirs in
    // this one list, and neither may drop the other's.
    std::vector<Value> flags(known.asList().begin(), known.asList().end());
    const Value unlocks = Tables::own("unlocks");
    for (auto [step, names] : unlocks.asMap()) {
        const Value* row = Tables::row("tutorial_progress", step.text());
        if (!row || !step.text().starts_with(chain.prefix) || Tables::number(*row, "stepIndex") > reached) continue;
        for (const Value& name : names.asList()) {
            const Value* flag = Tables::row("tutorial_flag", name.asText());
            const Value number = flag ? Value(Tables::number(*flag, "flagId")) : Value();
            // Several steps may name the same flag, and known ones come by again at each call; a
            // number goes in once.
            if (flag && std::ranges::none_of(flags, [&](const Value& one) { return Value::alike(one, number); }))
                flags.push_back(number);
        }
    }
    return flags;
}

// What the steps after one bring, up to another one.
void giveGifts(Goods& goods, const Chain& chain, int64_t after, int64_t last) {
    const Value gifts = Tables::own("tutorial")["gifts"];
    for (auto [id, things] : gifts.asMap()) {
        const Value* row = Tables::row("tutorial_progress", id.text());
        // A step without a row counts as 0 and so brings nothing.
        const int64_t step = row ? Tables::number(*row, "stepIndex") : 0;
        // The first bound is left out and the last one is included: from 3 to 6 come the gifts of
        // 4, 5 and 6, so a player who skips steps still gets what lay between.
        if (!id.text().starts_with(chain.prefix) || step <= after || step > last) continue;
        for (const Value& thing : things.asList())
            goods.give({std::string(thing["catalog_id"].asText()), Tables::number(thing, "amount", 1)});
    }
}

// Does nothing for an id without a row, so callers may pass an empty "next" or an empty result of
// after().
void reach(const Call& call, Goods& goods, const Chain& chain, std::string_view id) {
    const Value* row = Tables::row("tutorial_progress", id);
    if (!row) return;
    const Value progress = call.block("tutorial_progress");
    const int64_t step = Tables::number(*row, "stepIndex"), before = progress[chain.step].asInt64();
    if (step <= before) return; // nobody learns anything twice
    giveGifts(goods, chain, before, step);
    const Value* known = progress.find("flags");
    // One write for all three keys, on top of the old block, which keeps the other chain's id and
    // step.
    call.setBlock("tutorial_progress",
                  progress.with(chain.id, id)
                      .with(chain.step, step)
                      .with("flags", flagsAt(chain, step, known && known->isList() ? *known : Value::list({}))));
}

// The first one behind a step that may be gone; empty: there is none.
std::string after(const Chain& chain, int64_t step) {
    // Looks through all rows, since their order needn't follow the step numbers. With rows 5, 12
    // and 9 and a step of 7 it finds 9.
    std::string next;
    int64_t nearest = 0;
    for (auto [id, row] : Tables::rows("tutorial_progress").asMap())
        if (const int64_t index = Tables::number(row, "stepIndex");
            id.text().starts_with(chain.prefix) && index > step && (next.empty() || index < nearest))
            next = id.string(), nearest = index;
    return next;
}

bool isUntil(const Call& call, std::string_view id) { // at that lesson, or before it
    const Value* row = Tables::row("tutorial_progress", id);
    // An account without a main step counts as past every lesson, and so gets nothing handed out.
    constexpr int64_t behindAll = std::numeric_limits<int64_t>::max();
    return row && Tables::number(call.block("tutorial_progress"), mainChain.step, behindAll) <=
                      Tables::number(*row, "stepIndex");
}

// The first thing of a block that fits, as newcomers have it today, where she has none.
void giveMissing(const Call& call, Goods& goods, const char* block, const char* id,
                 const std::function<bool(const std::string& thing)>& fits) {
    const auto find = [&](const Value& things) -> const Value* {
        for (const Value& one : things.asList())
            if (fits(Tables::text(one, id))) return &one;
        return nullptr;
    };
    const Value own = call.block(block), newcomer = Tables::own("tutorial", {"account"});
    // A block that is no list counts as lacking the thing. Having a single one that fits is enough
    // to get nothing.
    if (own.isList() && find(own)) return;
    if (const Value* thing = find(Tables::in(newcomer, block)))
        goods.give({Tables::text(*thing, id), Tables::number(*thing, "amount", 1)});
}

// The device sends only a number, and the prefix keeps it from matching a row of the other chain
// with the same number.
void reachStep(const Call& call, Goods& goods, const Chain& chain) {
    for (auto [id, row] : Tables::rows("tutorial_progress").asMap())
        if (id.text().starts_with(chain.prefix) && Tables::number(row, "stepIndex") == call.request["step"].asInt64())
            reach(call, goods, chain, id.text());
}

// The device tells of these steps before it tells of what ends the ones before them: a new costume, a fuller party. Who
// is killed in between has that lesson again.
bool isTooEarly(const Call& call) {
    const std::string now(call.block("tutorial_progress")["main_id"].asText());
    if (now != "main_dressChg" && now != "main_1stPartyEdit") return false;
    const Value* next = Tables::row("tutorial_progress", Tables::text(*Tables::row("tutorial_progress", now), "next"));
    // Only the step directly behind those two lessons is held back; finish leads there once the
    // lesson is done.
    return next && Tables::number(*next, "stepIndex") == call.request["step"].asInt64();
}

// A step that comes too early changes nothing, but gets an answer of the same form.
Value setStep(Call& call) {
    Goods goods(call);
    if (!isTooEarly(call)) reachStep(call, goods, mainChain);
    return Value::map({{"inventory", goods.inventory()}, {"profile", blockOfToday(call, "profile")}});
}

Value setFrontierStep(Call& call) {
    Goods goods(call);
    reachStep(call, goods, frontierChain);
    return Value::map({{"inventory", goods.inventory()}, {"tutorial_progress", call.block("tutorial_progress")}});
}

const Endpoints endpoints{{"api/v2/user/set_tutorial_step", setStep},
                          {"api/v2/user/set_frontier_tutorial_step", setFrontierStep}};

// newcomers: accounts begin as a stranger's do. Those of tests are past the tutorial otherwise.
const Command newcomers{"newcomers", [](Accounts& accounts, const std::string&) { accounts.beginWithLessons(); }};

}

bool Tutorial::isAt(const Call& call, std::string_view step) {
    const Value progress = call.block("tutorial_progress");
    return progress.isMap() && Tables::text(progress, "main_id") == step;
}

void Tutorial::finish(const Call& call, Goods& goods, std::string_view step) {
    const Value* row = Tables::row("tutorial_progress", step);
    // Calling it twice does no harm: after the first time the player is no longer at that step.
    if (row && isAt(call, step)) reach(call, goods, mainChain, Tables::text(*row, "next"));
}

void Tutorial::putRight(const Call& call) {
    Goods goods(call);
    for (const Chain& chain : {mainChain, frontierChain}) {
        // Read anew for each chain: the turn before may have written the block, and an older copy
        // would undo that when the flags are set below.
        const Value progress = call.block("tutorial_progress");
        if (!progress.isMap() || !progress.contains(chain.id) || !progress.contains(chain.step)) continue;
        const int64_t step = progress[chain.step].asInt64();
        if (!Tables::row("tutorial_progress", progress[chain.id].asText())) {
            // The number outlives the row, so it still tells where to go on; gifts on the way are
            // given, too. If no lesson lies behind it, the account stays as it is.
            reach(call, goods, chain, after(chain, step));
            continue;
        }
        const Value *flags = progress.find("flags"), known = flags && flags->isList() ? *flags : Value::list({}),
                    now = flagsAt(chain, step, known);
        // Writes only if a flag was added.
        if (!(now == known)) call.setBlock("tutorial_progress", progress.with("flags", now));
    }
    if (!call.block("tutorial_progress").isMap()) return;
    // From here on it is about things that lessons need, and only for players who haven't passed
    // these lessons.
    if (isUntil(call, "main_armaChg"))
        for (const Outfit::Place& place : Outfit::Places)
            giveMissing(call, goods, place.block, place.id, [&](const std::string& id) {
                // A table can hold pieces for several places, so the category has to fit as well.
                const Value* row = Tables::thing(place.table, id);
                return row && Tables::number(*row, "category") == place.category;
            });
    if (isUntil(call, "main_1stPresent"))
        giveMissing(call, goods, "items", "item_id",
                    [](const std::string& id) { return Tables::thing("present", id) != nullptr; });
}

void Tutorial::renewTickets(const Call& call) {
    constexpr std::string_view given = "main_gachaTicket";
    if (!isAt(call, given) && !isAt(call, "main_viewGacha")) return;
    Goods goods(call);
    for (const Value& thing : Tables::own("tutorial")["gifts"][given].asList()) {
        const std::string id(thing["catalog_id"].asText());
        // Fills up to the amount of the gift: of 10 tickets with 4 left, 6 come. Who has as many
        // or more gets none, so repeated calls don't pile them up.
        const int64_t missing = Tables::number(thing, "amount", 1) - goods.owned(id);
        if (missing > 0) goods.give({id, missing});
    }
}

Value Tutorial::tell(const Call& call, const Value& inventory) {
    return inventory.with("tutorial_progress", call.block("tutorial_progress"));
}

void Tutorial::hexCleared(const Call& call, Goods& goods) {
    const std::string step(call.block("tutorial_progress")["frontier_id"].asText());
    const Value* row = Tables::row("tutorial_progress", step);
    // Other lessons don't move on by a hex; once "next" leads to a step whose id doesn't end in
    // "Hex", further hexes change nothing here.
    if (!row || !step.ends_with("Hex")) return;
    reach(call, goods, frontierChain, Tables::text(*row, "next"));
}

}
