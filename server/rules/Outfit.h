#pragma once
#include "base/Value.h"

// What characters wear.
namespace server::Outfit {

// Where a piece is worn, and what it has to be.
struct Place {
    const char *slot, *block, *number, *table;
    int64_t category;
    const char* id;
};
inline constexpr Place Places[] = {
    {"combat_weapon_number", "weapons", "weapon_number", "weapon_base", 1, "weapon_id"},
    {"shooting_weapon_number", "weapons", "weapon_number", "weapon_base", 2, "weapon_id"},
    {"arm_number", "equipments", "equipment_number", "equipment_base", 1, "equipment_id"},
    {"leg_number", "equipments", "equipment_number", "equipment_base", 2, "equipment_id"}};

// Whether one of these pieces has that number, and belongs there.
bool fits(const Place& place, const base::Value& pieces, const base::Value& number);

// A character without what the world doesn't have any more, or has for another place now. It stays her player's.
base::Value checked(const base::Value& unit, const base::Value& weapons, const base::Value& equipments);

}
