/*
 * Declares the columns of the home_gimmick table. Apart from the id all columns are lists,
 * including the dates and conditions. Nothing here compares their lengths, so check them before
 * using one index across several lists.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the objects around an actress do at home.
class Home_GimmickTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getPrefabName{this, "prefabName", Names::Bundle};
    Texts getNodeId{this, "nodeId"};
    Texts getStartDate{this, "startDate", Names::Date};
    Texts getEndDate{this, "endDate", Names::Date};
    Texts getConditions{this, "conditions"};
    Texts getRemovePrefabName{this, "removePrefabName", Names::Bundle};
};

}

using Home_GimmickTableAccessor = TableFile<MsgPackTable::Home_GimmickTableAccessorBase, "home_gimmick">;
