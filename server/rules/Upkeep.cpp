#include "server/rules/Upkeep.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Levels.h"
#include "server/rules/Outfit.h"
#include "server/rules/Rewards.h"
#include "server/rules/SideJobs.h"
#include "server/rules/Tutorial.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr size_t MostPlaces = 2; // as many cards as a page can show

// What everybody falls back on isn't hers to wear, sell or give up. Chests and a shelf gave such pieces for a while.
const std::map<std::string_view, const char*> worthwhile{
    {"wep_short", "fiw2_calm"}, {"wep_long", "shw2_roof"}, {"eqp_arm", "arm2_wind"}, {"eqp_leg", "leg2_run"}};

// Also what the world doesn't have any more.
void giveBack(const Call& call, Goods& goods, const Value& card) {
    if (card.asText() == "none") return;
    int64_t amount = 1;
    if (const Value known = call.block("memocas"); known.isList())
        for (const Value& one : known.asList())
            if (Value::alike(one["memoca_id"], card)) amount += one["amount"].asInt64();
    goods.put("memocas", Value::map({{"memoca_id", card}, {"amount", amount}}));
}

// The real piece in its place, as far as that can be raised; what further levels have cost comes back.
Value exchanged(const Call& call, Goods& goods, const Levels::Kind& kind, const Value& piece) {
    const auto real = worthwhile.find(piece[kind.id].asText());
    const Value* before = real == worthwhile.end() ? nullptr : Tables::row(kind.base, real->first);
    const Value* after = before ? Tables::row(kind.base, real->second) : nullptr;
    if (!after) return piece;
    const Value* line = Tables::row("catalog", real->first);
    const int64_t rarity = line ? Tables::number(*line, "rare", 1) : 1, last = Tables::number(*after, "maxLv", 1);
    const int64_t had = piece["level"].asInt64(), level = std::min(had, last);
    int64_t gold = level == last ? piece["exp"].asInt64() : 0;
    for (int64_t paid = level; paid < had; ++paid) gold += Levels::costOf(kind, *before, rarity, paid);
    if (gold) goods.give({kind.price, gold});
    for (const Value& card : piece["memoca_slots"].asList()) giveBack(call, goods, card);
    return piece.with(kind.id, real->second)
        .with("level", level)
        .with("exp", level == last ? 0 : piece["exp"].asInt64())
        .with("memoca_slots", Levels::placesOf(*after, Value::list({})))
        .with("passive_skills", Levels::skillsAt(kind, *after, level));
}

// A piece with the places for cards and the skills that it has by now. A card too many goes back to its owner.
Value completed(const Call& call, Goods& goods, const Levels::Kind& kind, const Value& piece) {
    const Value* row = Tables::row(kind.base, piece[kind.id].asText());
    if (!row) return piece;
    std::vector<Value> cards(piece["memoca_slots"].asList().begin(), piece["memoca_slots"].asList().end());
    for (; cards.size() > MostPlaces; cards.pop_back()) giveBack(call, goods, cards.back());
    for (Value& card : cards)
        if (card.asText() != "none" && !Tables::thing("memoca", card.asText()))
            giveBack(call, goods, std::exchange(card, "none"));
    return piece.with("memoca_slots", Levels::placesOf(*row, cards))
        .with("passive_skills", Levels::skillsAt(kind, *row, piece["level"].asInt64()));
}

void putPiecesRight(const Call& call, Goods& goods) {
    for (const Levels::Kind* kind : {&Levels::weapon, &Levels::equipment}) {
        const Value known = call.block(kind->block);
        if (!known.isList()) continue;
        std::vector<Value> pieces;
        for (const Value& piece : known.asList())
            pieces.push_back(completed(call, goods, *kind, exchanged(call, goods, *kind, piece)));
        if (!(Value(pieces) == known)) call.setBlock(kind->block, pieces);
    }
}

// What the tables have given her since she joined, and without what they have lost.
void putUnitsRight(const Call& call) {
    const Value known = call.block(Levels::unit.block);
    if (!known.isList()) return;
    const Value weapons = call.block("weapons"), equipments = call.block("equipments");
    std::vector<Value> units;
    for (const Value& unit : known.asList()) {
        const Value* row = Tables::row(Levels::unit.base, unit[Levels::unit.id].asText());
        units.push_back(row ? Outfit::checked(unit, weapons, equipments)
                                  .with("passive_skills", Levels::skillsAt(Levels::unit, *row, unit["level"].asInt64()))
                            : unit);
    }
    if (!(Value(units) == known)) call.setBlock(Levels::unit.block, units);
}

void putDresses(const Call& call, Goods& goods) {
    const Value units = call.block(Levels::unit.block);
    if (!units.isList()) return;
    for (const Value& unit : units.asList()) goods.putDress(std::string(unit[Levels::unit.id].asText()));
}

bool isGone(const Value& unit) { return unit.asText() != "none" && !Tables::thing(Levels::unit.base, unit.asText()); }

// Somebody stands in front again where a girl is gone. Parties that were empty stay so.
Value closedRanks(const Value& party, const Value& first) {
    std::vector<Value> slots;
    for (const Value& slot : party["slots"].asList())
        slots.push_back(isGone(slot["unit_id"]) ? slot.with("unit_id", "none") : slot);
    if (Value(slots) == party["slots"]) return party;
    const auto isThere = [](const Value& slot) { return slot["unit_id"].asText() != "none"; };
    if (isThere(slots.front())) return party.with("slots", slots);
    if (const auto next = std::ranges::find_if(slots, isThere); next != slots.end())
        std::swap(slots.front(), *next);
    else
        slots.front() = slots.front().with("unit_id", first);
    return party.with("slots", slots);
}

void putPartiesRight(const Call& call) {
    const Value known = call.block("parties"), units = call.block(Levels::unit.block);
    if (!known.isMap() || !units.isList()) return;
    const auto all = units.asList();
    const auto first = std::ranges::find_if(all, [](const Value& unit) { return !isGone(unit["unit_id"]); });
    Value parties = known;
    for (auto [key, group] : known.asMap()) {
        std::vector<Value> list;
        for (const Value& party : group.asList())
            list.push_back(closedRanks(party, first == all.end() ? Value("none") : (*first)["unit_id"]));
        parties = parties.with(key.string(), list);
    }
    if (!(parties == known)) call.setBlock("parties", parties);
}

// What players read on a ticket is true for each of them: where they last longer by now, those that she has do, too.
void lengthenTickets(const Call& call) {
    constexpr const char* Noted = "lasting"; // {"ticket_003_01": 31536000}: what she was told last, in seconds
    const Value before = call.block(Noted, Value::map({{"ticket_003_01", 90 * 86400}})); // until somebody noted it
    Value::Map now;
    for (auto [id, row] : Tables::rows("item_expiration").asMap()) now.set(id.string(), Goods::lasting(id.string()));
    if (Value(now) == before) return;
    std::vector<Value> tickets;
    const Value all = call.block("expiration_items", Value::list({}));
    for (const Value& one : all.asList()) {
        const std::string id(one["catalog_id"].asText());
        const int64_t lasting = Goods::lasting(id), more = lasting - Tables::number(before, id.c_str(), lasting);
        const int64_t end = one["expire_at"].asInt64(), later = std::min(end + more, Clock::now() + lasting);
        tickets.push_back(one.with("expire_at", std::max(end, later)));
    }
    call.setBlock("expiration_items", tickets);
    call.setBlock(Noted, now);
}

// What lapsed is kept for a while: a clock that is ahead for a day mustn't take it for good.
void dropLapsed(const Call& call) {
    constexpr int64_t kept = 60 * 24 * 3600;
    std::vector<Value> left;
    const Value all = call.block("expiration_items", Value::list({}));
    for (const Value& one : all.asList())
        if (one["expire_at"].asInt64() > Clock::now() - kept) left.push_back(one);
    if (left.size() < all.size()) call.setBlock("expiration_items", left);
}

// Which table has the things of a block, and how their records name them.
struct Things {
    const char *table, *id;
};
const std::map<std::string_view, Things> things{{"units", {"chara_base", "unit_id"}},
                                                {"weapons", {"weapon_base", "weapon_id"}},
                                                {"equipments", {"equipment_base", "equipment_id"}},
                                                {"costumes", {"costume_base", nullptr}},
                                                {"accessories", {"accessory_base", nullptr}},
                                                {"memocas", {"memoca", "memoca_id"}},
                                                {"titles2", {"title_base", "title_id"}},
                                                {"arbeit_projects", {"arbeit_project", "arbeit_project_id"}},
                                                {"items", {"catalog", "item_id"}},
                                                {"exchange_resources", {"catalog", "item_id"}},
                                                {"expiration_items", {"catalog", "catalog_id"}},
                                                {"festa_resources", {"catalog", "festa_resource_id"}}};

}

std::string titleIn(const Value& profile) {
    const std::string title = Tables::text(profile, "title_id");
    return Tables::thing("title_base", title) ? title : "none";
}

Value blockOfToday(const Call& call, const std::string& name) {
    const Value block = call.block(name);
    if (name == "profile" && block.isMap()) return block.with("title_id", titleIn(block));
    const auto known = things.find(name);
    if (known == things.end() || !block.isList()) return block;
    const auto& [table, id] = known->second;
    const Value &rows = Tables::rows(table), &catalog = Tables::rows("catalog"); // blocks can be long
    std::vector<Value> left;
    for (const Value& one : block.asList())
        if (const Value& thing = id ? one[id] : one; rows.contains(thing.asText()) && catalog.contains(thing.asText()))
            left.push_back(one);
    return left;
}

void putRight(const Call& call) {
    Goods goods(call);
    const auto put = [&](const char* what, const std::function<void()>& right) {
        goods.part(what, [&] { // a wrong row must keep nobody out
            right();
            return Value();
        });
    };
    put("her gear", [&] { putPiecesRight(call, goods); });
    put("what she wears", [&] { putUnitsRight(call); });
    put("her dresses", [&] { putDresses(call, goods); });
    put("her parties", [&] { putPartiesRight(call); });
    put("her side job", [&] { SideJobs::putRight(call); });
    put("her tickets", [&] { lengthenTickets(call); });
    put("what has lapsed", [&] { dropLapsed(call); });
    put("her lessons", [&] { Tutorial::putRight(call); });
    put("titles for points", [&] { Rewards::giveTitles(call, goods); });
}

}
