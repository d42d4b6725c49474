/*
 * Reuses the shared armament cost lookup for equipment, under its own prefix.
 */
#pragma once
#include "tables/gear/Weapon_CostTableAccessor.h"

class Equipment_CostTableAccessor : public ArmamentCosts {
public:
    Equipment_CostTableAccessor() : ArmamentCosts("equipment_cost_rarity_") {}
};
