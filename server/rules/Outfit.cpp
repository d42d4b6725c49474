/*
 * Compares a character's record with the pieces she could wear and with the tables, and empties
 * what no longer holds. checked goes through the Places, asks fits about each number, and then
 * looks at costume, skill and accessories. Changes go into a copy, so the caller has to store the
 * result if it is to last.
 */
#include "server/rules/Outfit.h"
#include "server/Tables.h"
#include <algorithm>

namespace server {

using base::Value;

bool Outfit::fits(const Place& place, const Value& pieces, const Value& number) {
    return pieces.isList() && std::ranges::any_of(pieces.asList(), [&](const Value& piece) {
               if (!Value::alike(piece[place.number], number)) return false;
               const Value* row = Tables::thing(place.table, piece[place.id].asText());
               return row && Tables::number(*row, "category") == place.category;
           });
}

Value Outfit::checked(const Value& unit, const Value& weapons, const Value& equipments) {
    Value her = unit;
    // A 0 means that nothing is worn there, so it isn't looked up.
    for (const Place& place : Places)
        if (const Value* number = unit.find(place.slot); number && number->asInt64() != 0)
            if (!fits(place, std::string_view(place.block) == Places[0].block ? weapons : equipments, *number))
                her = her.with(place.slot, 0);
    const auto isGone = [](auto find, const char* table, const std::string& id) {
        return !id.empty() && id != "none" && !find(table, id);
    };
    if (isGone(Tables::thing, "costume_base", Tables::text(unit, "costume_id"))) her = her.with("costume_id", "none");
    if (isGone(Tables::row, "skillActive", Tables::text(unit, "sp_skill_id"))) her = her.with("sp_skill_id", "none");
    if (const Value* worn = unit.find("accessory_ids"); worn && worn->isList()) {
        // A lost accessory leaves an empty text behind, so that the others keep their places:
        // ["a", "b"] without "a" becomes ["", "b"].
        std::vector<Value> left;
        for (const Value& one : worn->asList())
            left.push_back(
                one.isText() && isGone(Tables::thing, "accessory_base", std::string(one.asText())) ? Value("") : one);
        if (!(Value(left) == *worn)) her = her.with("accessory_ids", left);
    }
    return her;
}

}
