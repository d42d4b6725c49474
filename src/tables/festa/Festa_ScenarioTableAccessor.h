/*
 * Lays out the festa_scenario table, linking an episode to its festa, script, button and tips.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Episodes of a festa.
class Festa_ScenarioTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getFestaId{this, "festaId", Names::Festa};
    // A column of its own, so an episode's number does not depend on where its row stands.
    Int getIndex{this, "index"};
    Text getName{this, "name"};
    Text getScenarioScript{this, "scenarioScript", Names::Script};
    Text getButton{this, "button", Names::Bundle};
    Id getTips{this, "tips", Names::Tips};
};

}

using Festa_ScenarioTableAccessor = TableFile<MsgPackTable::Festa_ScenarioTableAccessorBase, "festa_scenario">;
