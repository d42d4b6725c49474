/*
 * Binds the columns of `weapon_recipe` to typed members, where materials are lists within a single
 * row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What armaments can be made into.
class Weapon_RecipeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getCatalogId{this, "catalogId"};
    Id getRemodelId{this, "remodelId"};
    Ids getMaterialIds{this, "materialIds"};
    Floats getMaterialAmounts{this, "materialAmounts"};
    // Comes back as the written text; whoever needs a time has to parse it.
    Text getStartAt{this, "startAt"};
    UInt getRemodelType{this, "remodelType"};
    Text getEvoDesc{this, "evoDesc"};
};

}

using Weapon_RecipeTableAccessor = TableFile<MsgPackTable::Weapon_RecipeTableAccessorBase, "weapon_recipe">;
