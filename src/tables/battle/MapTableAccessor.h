/*
 * Lays out the map table, from the object template and weather to the poses for the start and
 * clear demos of stages and areas.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Where a battle takes place: object template, weather, size and music.
class MapTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The inner braces make one argument of the name and its number, so Names::Bundle is still the
    // third argument.
    Text getMapTemplate{this, {"mapTemplate", 0xa60af5fc}, Names::Bundle};
    Text getIcon{this, "icon", Names::Bundle};
    // Each of the four demos has a list for its position but a single number for its rotation.
    Floats getStageStartDemoPos{this, "stageStartDemoPos"};
    Float getStageStartDemoRot{this, "stageStartDemoRot"};
    Floats getStageClearDemoPos{this, "stageClearDemoPos"};
    Float getStageClearDemoRot{this, "stageClearDemoRot"};
    Floats getAreaStartDemoPos{this, "areaStartDemoPos"};
    Float getAreaStartDemoRot{this, "areaStartDemoRot"};
    Floats getAreaClearDemoPos{this, "areaClearDemoPos"};
    Float getAreaClearDemoRot{this, "areaClearDemoRot"};
    Text getDefaultBgm{this, "defaultBgm", Names::Music};
    Short getWeatherMode{this, "weatherMode"};
    Text getWeatherTemplate{this, {"weatherTemplate", 0x02d95654}};
    Float getRadius{this, "radius"};
    Float getHeight{this, "height"};
};

}

using MapTableAccessor = TableFile<MsgPackTable::MapTableAccessorBase, "map">;
