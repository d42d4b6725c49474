/*
 * Holds the replacement texts that readCube looks up under the cube's own id once switchDateTime
 * has passed. There is no name column, as the name keeps coming from analyze_cube.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// When the texts of a cube change, and to what.
class Analyze_Switch_TimeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getSwitchDateTime{this, "switchDateTime", Names::Date};
    Float getAnalyzeMinute{this, "analyzeMinute"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getLineDesc{this, "lineDesc"};
};

}

using Analyze_Switch_TimeTableAccessor =
    TableFile<MsgPackTable::Analyze_Switch_TimeTableAccessorBase, "analyze_switch_time">;
