#pragma once
#include "base/Hash.h"
#include <string>
#include <vector>

namespace Common::DetailWin {

// What an armament can be made into, as far as it has begun, in the order of the table.
struct Recipe {
    base::Hash row, catalogId, remodelId;
    std::string evoDesc; // a message key; may be empty
};
std::vector<Recipe> recipesOf(base::Hash armament);
int evoPhaseOf(base::Hash armament); // -1: none is told

}
