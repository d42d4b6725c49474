#pragma once
#include "base/Hash.h"
#include <unordered_map>

namespace Common::SortFilterWin {

// What weapons and equipment can be made into, by what they are made of: the tables know it the other way round.
class EvolRecipes {
public:
    EvolRecipes();
    bool isThere(base::Hash catalogId) const;           // it can become something
    bool canBeMade(base::Hash catalogId, int lv) const; // and its level and the player's materials are enough

private:
    struct Recipe { // the first of each
        bool isWeapon;
        base::Hash row;
    };
    std::unordered_map<base::Hash, Recipe> recipes_;
};

}
