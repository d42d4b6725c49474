#pragma once
#include "tables/LevelCurves.h"

// Experience that an armament needs for its next level.
class ArmamentCosts {
public:
    explicit ArmamentCosts(const std::string& prefix) : cost_(prefix, "cost") {}
    int getCost(int rarity, int level) const; // 0 at the highest level; 1 for a bad level or rarity

private:
    LevelCurves cost_;
};

class Weapon_CostTableAccessor : public ArmamentCosts {
public:
    Weapon_CostTableAccessor() : ArmamentCosts("weapon_cost_rarity_") {}
};
