#pragma once
#include "tables/LevelCurves.h"

// Experience that a character needs for its next level.
class Chara_ExpTableAccessor {
public:
    int getExp(int rarity, int level) const; // beyond the curve its last value; 1 for a bad level or rarity

private:
    LevelCurves exp_{"chara_exp_rarity_", "exp"};
};
