#include "server/Upkeep.h"
#include "server/Goods.h"
#include "server/Levels.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

constexpr size_t MostPlaces = 2; // as many cards as a page can show

// A piece with its places for cards and the skill of its first level. A card too many goes back to its owner.
Value completed(Goods& goods, const Levels::Kind& kind, const Value& piece) {
    const Value* row = Tables::row(kind.base, piece[kind.id].asText());
    if (!row) return piece;
    std::vector<Value> cards(piece["memoca_slots"].asList().begin(), piece["memoca_slots"].asList().end());
    for (; cards.size() > MostPlaces; cards.pop_back())
        if (cards.back().asText() != "none") goods.give(Goods::Good{std::string(cards.back().asText())});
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
    for (const Levels::Kind* kind : {&Levels::weapon, &Levels::equipment}) {
        const Value known = call.block(kind->block);
        if (!known.isList()) continue;
        std::vector<Value> pieces;
        for (const Value& piece : known.asList()) pieces.push_back(completed(goods, *kind, piece));
        if (!(Value(pieces) == known)) call.setBlock(kind->block, pieces);
    }
}

}
