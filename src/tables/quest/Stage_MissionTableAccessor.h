/*
 * Exposes the stage_mission table: the name, values and category of an aim and the goods it gives.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Extra aims of a stage.
class Stage_MissionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Texts getValues{this, "values"};
    // Pairs by position with counts; both lists need the same length.
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    UInts getCounts{this, "counts"};
    Float getCategory{this, "category"};
};

}

using Stage_MissionTableAccessor = TableFile<MsgPackTable::Stage_MissionTableAccessorBase, "stage_mission">;
