/*
 * Binds the two columns of the "home_scenario" table, the id of a row and the script it names.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Scripts of characters at home.
class Home_ScenarioTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getScriptName{this, "scriptName", Names::Script};
};

}

using Home_ScenarioTableAccessor = TableFile<MsgPackTable::Home_ScenarioTableAccessorBase, "home_scenario">;
