/*
 * Binds the "scenario_parts" table, in which each row leads from an id to the template of a
 * prefab.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Objects that scripts create.
class Scenario_PartsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getPrefab{this, "prefab", Names::Template};
};

}

using Scenario_PartsTableAccessor = TableFile<MsgPackTable::Scenario_PartsTableAccessorBase, "scenario_parts">;
