/*
 * Declares the columns of the weapon_recipe table, which equipment recipes share. Catalog, remodel
 * and material ids are all declared with Names::Good.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What armaments can be made into.
class Weapon_RecipeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getCatalogId{this, "catalogId", Names::Good};
    Id getRemodelId{this, "remodelId", Names::Good};
    // Materials and their amounts are separate lists, and nothing here checks that their lengths
    // agree.
    Ids getMaterialIds{this, "materialIds", Names::Good};
    Floats getMaterialAmounts{this, "materialAmounts"};
    Text getStartAt{this, "startAt", Names::Date};
    UInt getRemodelType{this, "remodelType"};
    Text getEvoDesc{this, "evoDesc"};
};

}

using Weapon_RecipeTableAccessor = TableFile<MsgPackTable::Weapon_RecipeTableAccessorBase, "weapon_recipe">;
