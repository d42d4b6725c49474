#include "server/Upkeep.h"
#include "server/Goods.h"
#include "server/Levels.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

constexpr size_t MostPlaces = 2; // as many cards as a page can show

// What everybody falls back on isn't hers to wear, sell or give up. Chests and a shelf gave such pieces for a while.
const std::map<std::string_view, const char*> worthwhile{
    {"wep_short", "fiw2_calm"}, {"wep_long", "shw2_roof"}, {"eqp_arm", "arm2_wind"}, {"eqp_leg", "leg2_run"}};

void giveBack(Goods& goods, const Value& card) {
    if (card.asText() != "none") goods.give(Goods::Good{std::string(card.asText())});
}

// The real piece in its place, as far as that can be raised; what further levels have cost comes back.
Value exchanged(Goods& goods, const Levels::Kind& kind, const Value& piece) {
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
    for (const Value& card : piece["memoca_slots"].asList()) giveBack(goods, card);
    return piece.with(kind.id, real->second)
        .with("level", level)
        .with("exp", level == last ? 0 : piece["exp"].asInt64())
        .with("memoca_slots", Levels::placesOf(*after, Value::list({})))
        .with("passive_skills", Levels::skillsAt(kind, *after, level));
}

// A piece with its places for cards and the skill of its first level. A card too many goes back to its owner.
Value completed(Goods& goods, const Levels::Kind& kind, const Value& piece) {
    const Value* row = Tables::row(kind.base, piece[kind.id].asText());
    if (!row) return piece;
    std::vector<Value> cards(piece["memoca_slots"].asList().begin(), piece["memoca_slots"].asList().end());
    for (; cards.size() > MostPlaces; cards.pop_back()) giveBack(goods, cards.back());
    const Value places = Levels::placesOf(*row, cards), &skills = piece["passive_skills"];
    return piece.with("memoca_slots", places)
        .with("passive_skills", skills.empty() ? Levels::skillsAt(kind, *row, piece["level"].asInt64()) : skills);
}

// What the tables have given her since she joined.
void openSkills(const Call& call) {
    const Value known = call.block(Levels::unit.block);
    if (!known.isList()) return;
    std::vector<Value> units;
    for (const Value& unit : known.asList()) {
        const Value* row = Tables::row(Levels::unit.base, unit[Levels::unit.id].asText());
        const int64_t level = unit["level"].asInt64();
        units.push_back(row ? unit.with("passive_skills", Levels::skillsAt(Levels::unit, *row, level)) : unit);
    }
    if (!(Value(units) == known)) call.setBlock(Levels::unit.block, units);
}

}

void putRight(const Call& call) {
    openSkills(call);
    Goods goods(call);
    if (const Value units = call.block(Levels::unit.block); units.isList())
        for (const Value& unit : units.asList()) goods.putDress(std::string(unit[Levels::unit.id].asText()));
    for (const Levels::Kind* kind : {&Levels::weapon, &Levels::equipment}) {
        const Value known = call.block(kind->block);
        if (!known.isList()) continue;
        std::vector<Value> pieces;
        for (const Value& piece : known.asList())
            pieces.push_back(completed(goods, *kind, exchanged(goods, *kind, piece)));
        if (!(Value(pieces) == known)) call.setBlock(kind->block, pieces);
    }
}

}
