#pragma once
#include "base/Value.h"

// What has levels: characters and their gear. Devices reckon the same, in float.
namespace server::Levels {

struct Kind {
    const char *block, *id, *price;  // where it lies, which column names its row, and what pays
    const char *base, *costs, *cost; // tables, and the column of what a level costs
    const char* skills;              // what the names in the column "passiveSkills" stand for
};
extern const Kind unit, weapon, equipment;

float plainCostOf(const Kind& kind, int64_t rarity,
                  int64_t level);      // to the next level, for any piece; 0: there is none
float scaleOf(const base::Value& row); // of what this one costs
int64_t costOf(const Kind& kind, const base::Value& row, int64_t rarity, int64_t level);
base::Value skillsAt(const Kind& kind, const base::Value& row, int64_t level);
// A piece's places for memory cards, with those that it has had so far.
base::Value placesOf(const base::Value& row, const base::Value& cards);

}
