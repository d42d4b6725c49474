/*
 * Typed columns of the `battleDivisionSetting` table, one row for each division, covering
 * acceleration, dash and stamina.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How light, middle and heavy units move.
class BattledivisionsettingTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getAccelRatio{this, "accelRatio"};
    Float getDecelRatio{this, "decelRatio"};
    Float getDashStaminaSec{this, "dashStaminaSec"};
    // A separate limit from dashStartForceMax below, which goes by name with dashStartSec; nothing
    // here keeps one under the other.
    Float getDashForceMax{this, "dashForceMax"};
    Float getDashStartForceMax{this, "dashStartForceMax"};
    Float getDashStartSec{this, "dashStartSec"};
    Float getStaminaRecoverSec{this, "staminaRecoverSec"};
    Float getStaminaRecoverWait{this, "staminaRecoverWait"};
};

}

using BattledivisionsettingTableAccessor =
    TableFile<MsgPackTable::BattledivisionsettingTableAccessorBase, "battleDivisionSetting">;
