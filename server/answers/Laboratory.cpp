// Gear becomes other gear, hands on what it has learned, takes memory cards, or is sold.
#include "base/DateTime.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Inbox.h"
#include "server/rules/Levels.h"
#include "server/rules/Missions.h"
#include "server/rules/Upkeep.h"
#include <algorithm>
#include <cmath>

namespace server {

using base::Value;
using Levels::Kind;

namespace {

// Caps the quality that inheritance() sums up: a piece of 60 that takes in one of 45 ends at 99,
// not 105.
constexpr int64_t MostQuality = 99;
constexpr size_t MostPieces = 10; // given up at once

// One piece of the player's gear: number is what requests and units call it by, record is the
// player's own entry with level, exp and cards, and row is the table's line for its id. find()
// fills all of them or throws, so the methods here may rely on record and row being there.
struct Piece {
    bool isWeapon;
    Value number, record, row;

    const Kind& kind() const { return isWeapon ? Levels::weapon : Levels::equipment; }
    const char* name() const { return isWeapon ? "weapon" : "equipment"; }
    std::string id() const { return std::string(record[kind().id].asText()); }
    // Read from the catalog and not from row. A piece without a line there counts as rarity 1, so
    // the level costs that depend on it can still be worked out.
    int64_t rarity() const {
        const Value* line = Tables::row("catalog", id());
        return line ? Tables::number(*line, "rare", 1) : 1;
    }
    // Names the field of a unit that holds this piece's number. Category 1 is the combat weapon or
    // the arm, and whatever else is the shooting weapon or the leg. It reads row, so it needs a
    // piece that find() has filled.
    const char* place() const { // where characters wear it
        const bool isFirst = Tables::number(row, "category") == 1;
        return isWeapon ? (isFirst ? "combat_weapon_number" : "shooting_weapon_number")
                        : (isFirst ? "arm_number" : "leg_number");
    }
};

// Looks the number up in the player's block for that kind, then the id in the tables. It throws
// when either is missing, so callers needn't test what they get.
Piece find(const Call& call, bool isWeapon, const Value& number) {
    Piece piece{isWeapon, number, {}, {}};
    const Value all = call.block(piece.kind().block);
    const char* key = isWeapon ? "weapon_number" : "equipment_number";
    for (const Value& one : all.asList())
        if (Value::alike(one[key], number)) piece.record = one;
    // The record must be tested first, because id() reads from it.
    const Value* row = piece.record.isNull() ? nullptr : Tables::thing(piece.kind().base, piece.id());
    if (!row) throw std::runtime_error("the player has no such piece");
    piece.row = *row;
    return piece;
}

// Of the two numbers that name a piece, one is 0 or missing.
Piece named(const Call& call, const char* weapon, const char* equipment) {
    // A weapon number that is missing, null or 0 means that the equipment number counts. With
    // weapon 0 and equipment 12, equipment 12 is looked up.
    const Value* number = call.request.find(weapon);
    const bool isWeapon = number && !number->isNull() && number->asInt64() != 0;
    return find(call, isWeapon, isWeapon ? *number : call.request[equipment]);
}

// Compares only the field that place() names, so weapon 5 isn't taken for equipment 5 on
// somebody's arm. Null when nobody wears it.
Value wearerOf(const Call& call, const Piece& piece) {
    const Value units = blockOfToday(call, "units");
    for (const Value& unit : units.asList())
        if (Value::alike(unit[piece.place()], piece.number)) return unit;
    return {};
}

// Those that are to be given up. Favourites and what somebody wears stay.
std::vector<Piece> spare(const Call& call) {
    // All checks are done before the callers remove or pay anything. The list holds weapons first,
    // then equipment, and the limit of 1 to 10 is for both together.
    std::vector<Piece> pieces;
    for (const bool isWeapon : {true, false})
        for (const Value& number : call.request[isWeapon ? "weapon_numbers" : "equipment_numbers"].asList()) {
            Piece piece = find(call, isWeapon, number);
            if (piece.record["is_favorite"].asBool() || !wearerOf(call, piece).isNull())
                throw std::runtime_error(piece.id() + " is in use");
            // A piece named twice would be paid for twice. The kind is compared too, since a
            // weapon and a piece of equipment may have the same number.
            if (std::ranges::any_of(pieces, [&](const Piece& other) {
                    return other.isWeapon == isWeapon && Value::alike(other.number, number);
                }))
                throw std::runtime_error(piece.id() + " is named twice");
            pieces.push_back(std::move(piece));
        }
    if (pieces.empty() || pieces.size() > MostPieces) throw std::runtime_error("nothing or too much to give up");
    return pieces;
}

// Nobody takes a memory card out, but it doesn't go with its piece.
void sendCards(const Call& call, const std::vector<Piece>& pieces) {
    // Counts by card over all the pieces, so two pieces with the same card make one present with
    // amount 2. The text "none" marks an empty place.
    std::map<std::string, int64_t> cards;
    for (const Piece& piece : pieces)
        if (const Value* places = piece.record.find("memoca_slots"); places && places->isList())
            for (const Value& card : places->asList())
                if (card.asText() != "none") ++cards[std::string(card.asText())];
    for (const auto& [card, amount] : cards) Inbox::put(call, card, amount, "手放した装備に入っていたカードです");
}

Value numbersOf(const std::vector<Piece>& pieces, bool isWeapon) {
    std::vector<Value> numbers;
    for (const Piece& piece : pieces)
        if (piece.isWeapon == isWeapon) numbers.push_back(piece.number);
    return numbers;
}

// What its levels have cost comes back.
int64_t worthOf(const Piece& piece) {
    // The record's exp is only what lies above its present level, so the cost of the levels below
    // is added again. At level 3 with 50 exp, and costs of 100 and 200 for the first two levels,
    // 350 were spent; a rate of 0.5 makes that 175. Without a rate in the tables the whole sum
    // counts.
    int64_t spent = piece.record["exp"].asInt64();
    for (int64_t level = 1; level < piece.record["level"].asInt64(); ++level)
        spent += int64_t(Levels::plainCostOf(piece.kind(), piece.rarity(), level));
    const Value* rate = Tables::row("defines", "materialExpRate");
    return int64_t(std::floor(float(spent) * (rate ? (*rate)["value"].asFloat() : 1)));
}

// Adds the states before and after to an answer, under "weapon" or "equipment" as the piece's kind
// demands.
Value changed(const Piece& before, const Value& after, Value answer) {
    return answer.with("before", Value::map({{before.name(), before.record}}))
        .with("after", Value::map({{before.name(), after}}));
}

// --- another piece

int64_t capacityOf(const Value& unit) {
    // The character's own limit plus the bonus of its grade. gradeupBonusPatternType is the name
    // of a table, whose rows go by the number of grade-ups: a limit of 20 and a bonus of 5 in row
    // "2" give 25 after two. An unknown character can bear 0.
    const Value* row = Tables::row("chara_base", unit["unit_id"].asText());
    if (!row) return 0;
    const std::string grades = Tables::text(*row, "gradeupBonusPatternType");
    const Value* bonus =
        grades.empty() ? nullptr : Tables::row(grades, std::to_string(unit["gradeup_count"].asInt64()));
    return Tables::number(*row, "costLimit") + (bonus ? Tables::number(*bonus, "costCapacityBonus") : 0);
}

// Sums up the four places, where 0 means an empty one. It looks the pieces up anew in the player's
// blocks, so remodel() must put the new piece there before it asks. A worn number without a piece
// makes find() throw.
int64_t costOfGear(const Call& call, const Value& unit) {
    int64_t cost = 0;
    for (const auto& [slot, isWeapon] :
         {std::pair("combat_weapon_number", true), std::pair("shooting_weapon_number", true),
          std::pair("arm_number", false), std::pair("leg_number", false)})
        if (unit[slot].asInt64()) cost += Tables::number(find(call, isWeapon, unit[slot]).row, "cost");
    return cost;
}

// Recipes begin at a time of Japan's.
bool hasBegun(const Value& recipe) {
    constexpr int JapansLead = 540; // minutes
    // Japan is nine hours ahead of UTC, hence 540 minutes.
    const base::DateTime now = base::DateTime::fromUnix(Clock::now()).at(JapansLead);
    // A start that can't be parsed is replaced by now, and so the recipe counts as begun.
    return base::DateTime::tryParse(Tables::text(recipe, "startAt"), now).value_or(now) <= now;
}

// It keeps number, quality, cards and grade, and begins at level 1. Where it has become too dear, it is taken off.
Value remodel(Call& call) {
    const Piece base = named(call, "base_weapon_number", "base_equipment_number");
    const Value* recipe =
        Tables::row(base.isWeapon ? "weapon_recipe" : "equipment_recipe", call.request["recipe_id"].asText());
    // The recipe comes from the request, so it must be one for this very piece and not merely
    // exist.
    if (!recipe || Tables::text(*recipe, "catalogId") != base.id() || !hasBegun(*recipe))
        throw std::runtime_error("that can't be made of " + base.id());
    // Only a piece at its highest level can be remade. Where the row has no maxLv, level 1 is
    // enough.
    if (base.record["level"].asInt64() < Tables::number(base.row, "maxLv", 1))
        throw std::runtime_error(base.id() + " has levels to go");
    const std::string id = Tables::text(*recipe, "remodelId");
    const Value* row = Tables::row(base.kind().base, id);
    if (!row) throw std::runtime_error("there is no " + id);

    Goods goods(call);
    // Two lists that belong together by index: materialAmounts[i] is how many of materialIds[i]
    // are taken. Amounts are read as floats and cut to whole numbers.
    const Value &materials = (*recipe)["materialIds"], &amounts = (*recipe)["materialAmounts"];
    for (size_t i = 0; i < materials.size(); ++i)
        if (!goods.take(std::string(materials[i].asText()), int64_t(amounts[i].asFloat())))
            throw std::runtime_error("there is too little " + std::string(materials[i].asText()));
    // Built on the old record, so what isn't named here stays, above all the number. Units refer
    // to gear by that number, which is why a wearer goes on wearing it without a change.
    const Value made = base.record.with(base.kind().id, id)
                           .with("level", 1)
                           .with("exp", 0)
                           .with("memoca_slots", Levels::placesOf(*row, base.record["memoca_slots"]))
                           .with("passive_skills", Levels::skillsAt(base.kind(), *row, 1));
    const Value wearer = wearerOf(call, base);
    goods.put(base.kind().block, made);
    // Weighs all that the wearer has on, with the new piece already in its block. With a capacity
    // of 30 and gear of 32, this piece's place becomes 0 and the other three stay as they are.
    if (!wearer.isNull())
        goods.put("units", costOfGear(call, wearer) > capacityOf(wearer) ? wearer.with(base.place(), 0) : wearer);
    return changed(base, made, Value::map({{"inventory", goods.inventory()}}));
}

// --- what others have learned

Value inheritance(Call& call) {
    const Piece base = named(call, "base_weapon_number", "base_equipment_number");
    const std::vector<Piece> pieces = spare(call);
    Goods goods(call);
    // Starts from what the piece already has above its level, so earlier progress counts towards
    // the next one.
    int64_t exp = base.record["exp"].asInt64(), quality = base.record["quality"].asInt64();
    for (const Piece& piece : pieces) {
        // spare() doesn't know the base, so this is tested here. The same number in the other kind
        // is a different piece and may be given up.
        if (piece.isWeapon == base.isWeapon && Value::alike(piece.number, base.number))
            throw std::runtime_error("a piece can't learn from itself");
        // What the tables grant for such a piece, plus what its levels have cost as worthOf()
        // reckons it.
        exp += Tables::number(piece.row, "materialExp") + worthOf(piece);
        quality += piece.record["quality"].asInt64();
        goods.remove(piece.kind().block, piece.number);
    }
    sendCards(call, pieces);
    int64_t level = base.record["level"].asInt64();
    // A piece that is already above maxLv keeps its level; the loop then doesn't run.
    const int64_t last = std::max(level, Tables::number(base.row, "maxLv", 1));
    const float scale = Levels::scaleOf(base.row);
    // Pays for one level after another until the exp is too little or the last level is reached.
    // From level 1 with 350 exp and costs of 100, 200 and 300, it gets to level 3 with 50 left.
    // The costs here are scaled by the piece's row, unlike the plain ones in worthOf().
    for (; level < last; ++level) {
        const auto cost = int64_t(std::nearbyint(scale * Levels::plainCostOf(base.kind(), base.rarity(), level)));
        if (exp < cost) break;
        exp -= cost;
    }
    // At the last level nothing more can be learned, so the rest of the exp is dropped. The skills
    // are worked out again because they depend on the level.
    const Value taught = base.record.with("level", level)
                             .with("exp", level < last ? exp : 0)
                             .with("quality", std::min(quality, MostQuality))
                             .with("passive_skills", Levels::skillsAt(base.kind(), base.row, level));
    goods.put(base.kind().block, taught);
    return changed(base, taught,
                   Value::map({{"lost_weapon_numbers", numbersOf(pieces, true)},
                               {"lost_equipment_numbers", numbersOf(pieces, false)}}));
}

// --- gold for it

Value sell(Call& call) {
    const std::vector<Piece> pieces = spare(call);
    Goods goods(call);
    std::vector<Value> rewards;
    // Must be read before anything is sold, as the limit below depends on it.
    const int64_t had = goods.owned("gold");
    int64_t gold = 0;
    for (const Piece& piece : pieces) {
        const Value* line = Tables::row("catalog", piece.id());
        const Value *prices = line->find("sellPriceIds"), *amounts = line->find("sellPriceAmounts");
        // Prices and amounts belong together by index. A piece without both lists brings only the
        // gold for its levels.
        for (size_t i = 0; prices && amounts && i < prices->size(); ++i)
            rewards.push_back(goods.give({std::string((*prices)[i].asText()), (*amounts)[i].asInt64()}));
        gold += worthOf(piece);
        goods.remove(piece.kind().block, piece.number);
    }
    sendCards(call, pieces);
    if (gold) rewards.push_back(goods.give({"gold", gold}));
    // The limit cuts what the sale adds but takes nothing that was there before. With a limit of
    // 1000, 900 and 300 more become 1000, while 1200 stay 1200. A limit of 0 means that there is
    // none. The rewards still name the whole sum.
    const int64_t limit = Tables::number(goods.maxResource(), "gold"), most = std::max(limit, had);
    if (limit && goods.owned("gold") > most) call.setBlock("resource", goods.resource().with("gold", most));
    Missions::happened(call, Missions::Recycled, int64_t(pieces.size()));
    return Value::map({{"inventory", goods.inventory()},
                       {"lost_weapon_numbers", numbersOf(pieces, true)},
                       {"lost_equipment_numbers", numbersOf(pieces, false)},
                       {"resource", goods.resource()},
                       {"rewards", rewards}});
}

// --- memory cards

Value setMemocaSlot(Call& call) {
    const Piece piece = named(call, "weapon_number", "equipment_number");
    const std::string card(call.request["memoca_id"].asText());
    const Value* list = piece.record.find("memoca_slots");
    std::vector<Value> slots;
    if (list && list->isList()) slots.assign(list->asList().begin(), list->asList().end());
    // A negative index becomes a huge number by this cast, so the test against the size refuses it
    // as well.
    const auto index = size_t(call.request["slot_index"].asInt64());
    Goods goods(call);
    // Read before the card is taken, as the answer shows the cards before and after.
    const Value before = call.block("memocas");
    if (index >= slots.size()) throw std::runtime_error(piece.id() + " has no such place");
    if (!goods.take(card, 1)) throw std::runtime_error("there is no such card");
    // The card that was in this place is overwritten and doesn't go back to the player.
    slots[index] = card;
    const Value fitted = piece.record.with("memoca_slots", slots);
    goods.put(piece.kind().block, fitted);
    return Value::map({{"before", Value::map({{piece.name(), piece.record}, {"memocas", before}})},
                       {"after", Value::map({{piece.name(), fitted}, {"memocas", call.block("memocas")}})}});
}

// --- room for more

Value extendCapacity(Call& call) {
    const Value* row = Tables::row("list_capacity", "armament_list");
    const int64_t count = call.request["count"].asInt64();
    if (!row || count < 1) throw std::runtime_error("nothing to extend");
    // Both are kept for the answer and so must be read before the gems are taken and the block is
    // set.
    const Value before = call.block("capacities"), paid = call.block("resource");
    const int64_t size = before["armament"].asInt64() + count * Tables::number(*row, "extensionSize");
    // Whichever is lower counts, the table's max or the player's own armament_extension. Three
    // steps of 10 from 100 make 130, which is refused at an extension of 120 even if max is 500.
    // It is tested before any gems are paid.
    if (size > std::min(Tables::number(*row, "max"), before["armament_extension"].asInt64()))
        throw std::runtime_error("there is no more room");
    Goods goods(call);
    if (!goods.take("gem", count * Tables::number(*row, "price"))) throw std::runtime_error("too few gems");
    const Value after = before.with("armament", size);
    call.setBlock("capacities", after);
    return Value::map({{"before", Value::map({{"capacities", before}, {"resource", paid}})},
                       {"after", Value::map({{"capacities", after}, {"resource", goods.resource()}})}});
}

const Endpoints endpoints{{"api/v2/armament/remodel", remodel},
                          {"api/v2/armament/inheritance", inheritance},
                          {"api/v2/armament/sell", sell},
                          {"api/v2/armament/set_memoca_slot", setMemocaSlot},
                          {"api/v2/armament/extend_capacity", extendCapacity}};

}
}
