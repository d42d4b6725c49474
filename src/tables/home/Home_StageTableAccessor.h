/*
 * Declares the columns of the home_stage table. A row holds a model, a start clock and a script
 * for day and the same three for night. The clocks are plain texts, so they need parsing before
 * they can be compared.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Stages of the home scene by day and by night.
class Home_StageTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getDaytimeModel{this, "daytimeModel", Names::Bundle};
    Text getDayStartClock{this, "dayStartClock"};
    Text getDaytimeSubScript{this, "daytimeSubScript", Names::Script};
    Text getNighttimeModel{this, "nighttimeModel", Names::Bundle};
    Text getNightStartClock{this, "nightStartClock"};
    Text getNighttimeSubScript{this, "nighttimeSubScript", Names::Script};
};

}

using Home_StageTableAccessor = TableFile<MsgPackTable::Home_StageTableAccessorBase, "home_stage">;
