/*
 * Exposes the story_drop_reward table. A row has one list of goods and ten numbered sets, each
 * made of indexes, counts, ratios and groups. Code that reads a set has to pick four members with
 * the same number.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What story quests can drop.
class Story_Drop_RewardTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Has no number: a row holds a single list of goods beside all ten sets.
    Texts getCatalogIds{this, "catalogIds", Names::Good};
    // Set 1 has the same four column names as the stage_reward table, so code for one set can
    // follow the same pattern in both.
    Floats getIndexes1{this, "indexes1"};
    Floats getCounts1{this, "counts1"};
    Floats getRatios1{this, "ratios1"};
    Texts getGroups1{this, "groups1"};
    // From here the pattern repeats with the number raised by one; mixing numbers, such as counts2
    // with ratios3, compiles but joins unrelated lists.
    Floats getIndexes2{this, "indexes2"};
    Floats getCounts2{this, "counts2"};
    Floats getRatios2{this, "ratios2"};
    Texts getGroups2{this, "groups2"};
    Floats getIndexes3{this, "indexes3"};
    Floats getCounts3{this, "counts3"};
    Floats getRatios3{this, "ratios3"};
    Texts getGroups3{this, "groups3"};
    Floats getIndexes4{this, "indexes4"};
    Floats getCounts4{this, "counts4"};
    Floats getRatios4{this, "ratios4"};
    Texts getGroups4{this, "groups4"};
    Floats getIndexes5{this, "indexes5"};
    Floats getCounts5{this, "counts5"};
    Floats getRatios5{this, "ratios5"};
    Texts getGroups5{this, "groups5"};
    Floats getIndexes6{this, "indexes6"};
    Floats getCounts6{this, "counts6"};
    Floats getRatios6{this, "ratios6"};
    Texts getGroups6{this, "groups6"};
    Floats getIndexes7{this, "indexes7"};
    Floats getCounts7{this, "counts7"};
    Floats getRatios7{this, "ratios7"};
    Texts getGroups7{this, "groups7"};
    Floats getIndexes8{this, "indexes8"};
    Floats getCounts8{this, "counts8"};
    Floats getRatios8{this, "ratios8"};
    Texts getGroups8{this, "groups8"};
    Floats getIndexes9{this, "indexes9"};
    Floats getCounts9{this, "counts9"};
    Floats getRatios9{this, "ratios9"};
    Texts getGroups9{this, "groups9"};
    // The last set. The number is part of the member's name, so a loop over the sets needs its own
    // list of members.
    Floats getIndexes10{this, "indexes10"};
    Floats getCounts10{this, "counts10"};
    Floats getRatios10{this, "ratios10"};
    Texts getGroups10{this, "groups10"};
};

}

using Story_Drop_RewardTableAccessor = TableFile<MsgPackTable::Story_Drop_RewardTableAccessorBase, "story_drop_reward">;
