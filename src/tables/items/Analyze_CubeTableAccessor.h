/*
 * Gives typed access to analyze_cube. In the catalog's text lookup, readCube takes a cube's name
 * from here, and its desc and shortDesc as long as no row of analyze_switch_time has taken over.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Cubes that are analysed.
class Analyze_CubeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getLineDesc{this, "lineDesc"};
    Text getReading{this, "reading"};
    Float getAnalyzeMinute{this, "analyzeMinute"};
    Texts getCatalogIds{this, "catalogIds", Names::Good};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
};

}

using Analyze_CubeTableAccessor = TableFile<MsgPackTable::Analyze_CubeTableAccessorBase, "analyze_cube">;
