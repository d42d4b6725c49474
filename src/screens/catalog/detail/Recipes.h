#pragma once
#include "base/Hash.h"
#include <string>
#include <vector>

namespace Common::DetailWin {

// What an armament can be made into, as far as it has begun, in the order of the table.
struct Recipe {
    std::string id;
    base::Hash catalogId, remodelId;
    std::string evoDesc;                               // a message key; may be empty
    std::vector<std::pair<base::Hash, int>> materials; // and how many of each
};
std::vector<Recipe> recipesOf(base::Hash armament);
std::string descriptionOf(const Recipe& recipe); // a text; may be empty
int evoPhaseOf(base::Hash armament);             // -1: none is told

}
