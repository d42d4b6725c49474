/*
 * Types the columns of the "scenario_image" table.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Pictures that scripts show.
class Scenario_ImageTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getTextureName{this, "textureName", Names::Picture};
    // Declared as an Id, which reads as a hash and not as text like textureName.
    Id getUfadeId{this, "ufadeId", Names::UniversalFade};
};

}

using Scenario_ImageTableAccessor = TableFile<MsgPackTable::Scenario_ImageTableAccessorBase, "scenario_image">;
