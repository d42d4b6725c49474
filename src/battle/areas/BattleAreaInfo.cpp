/*
 * Fills the record of the area to be played from the battle's current stage line and the map
 * table. The longer setup runs the shorter one first and then shifts levels and rounds by the rule
 * buffs, so offsets always start from fresh table values.
 */
#include "battle/areas/BattleAreaInfo.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/skills/BattleRuleBuffs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/battle/MapTableAccessor.h"

bool BattleAreaInfo::setup(const BattleStartSetting& setting, int area, bool isFixed, const BattleRuleBuffs& buffs) {
    if (!setup(setting.stageCode, area, isFixed)) return false;
    // Never below 1: a level of 3 with an offset of -5 becomes 1, and a 0 from the table becomes 1
    // too.
    const auto raise = [](int& value, int offset) { value = std::max(1, value + offset); };
    raise(zakoLevel, buffs.ZakoLevelOffset());
    raise(bossLevel, buffs.BossLevelOffset());
    raise(zakoRound, buffs.ZakoRoundOffset());
    raise(bossRound, buffs.BossRoundOffset());
    return true;
}

bool BattleAreaInfo::setup(const std::string& stageCode, int area, bool isFixed) {
    const auto* battle = Battle::Instance();
    const auto* line = battle ? battle->NowStageDataLine() : nullptr;
    // Checked before any field is written, so after a failure the record still holds the previous
    // area. stageCode only serves the report and the name; it does not choose the line.
    if (!line || area < 1 || area > int(line->areas.size())) {
        Diagnostics::Error::stop("stage " + stageCode + " has no area " + std::to_string(area));
        return false;
    }
    stageName = stageCode;
    areaNum = area;
    const Stage_Data_TableAccessor::Area& entry = line->areas[size_t(area - 1)];
    const auto maps = Singleton<MapTableAccessor>::Instance();
    mapId = entry.map;
    mapFileName = maps->getMapTemplate(mapId);
    areaMode = entry.mode;
    scriptFileName = entry.scriptFile;
    conditionArgNum1 = entry.conditionArgNum1;
    conditionArgNum2 = entry.conditionArgNum2;
    conditionArgStr1 = entry.conditionArgStr1;
    zakoLevel = entry.zakoLevel;
    bossLevel = entry.bossLevel;
    zakoRound = entry.zakoRound;
    bossRound = entry.bossRound;
    lastAreaNum = int(line->areas.size());
    isLastArea = areaNum == lastAreaNum;
    isFix = isFixed;
    weather = maps->getWeatherTemplate(mapId);
    radius = maps->getRadius(mapId);
    // A 0 in the table stands for no value of its own.
    if (radius == 0) radius = DEFAULT_RADIUS;
    height = maps->getHeight(mapId);
    if (height == 0) height = DEFAULT_HEIGHT;
    return true;
}
