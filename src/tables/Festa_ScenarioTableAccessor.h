/*
 * Binds the columns of the "festa_scenario" table to typed getters. A row names its festa in
 * festaId, so the episodes of one festa share that value.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Episodes of a festa.
class Festa_ScenarioTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getFestaId{this, "festaId"};
    Int getIndex{this, "index"};
    Text getName{this, "name"};
    Text getScenarioScript{this, "scenarioScript"};
    Text getButton{this, "button"};
    Id getTips{this, "tips"};
};

}

using Festa_ScenarioTableAccessor = TableFile<MsgPackTable::Festa_ScenarioTableAccessorBase, "festa_scenario">;
