#pragma once
#include "base/Hash.h"

class BattleRuleBuffs;
class BattleStartSetting;

// The area that is about to be played. There is one for the whole battle, filled anew before each area.
class BattleAreaInfo {
public:
    static constexpr float DEFAULT_RADIUS = 50, DEFAULT_HEIGHT = 10;

    // False, with a report: the stage has no such area.
    bool setup(const BattleStartSetting& setting, int area, bool isFixed, const BattleRuleBuffs& buffs);
    bool setup(const std::string& stageCode, int area, bool isFixed); // without the buffs

    std::string stageName;
    int areaNum = 0, lastAreaNum = 0;                 // from 1
    float conditionArgNum1 = 0, conditionArgNum2 = 0; // for the area's script
    std::string conditionArgStr1;
    int zakoLevel = 0, bossLevel = 0, zakoRound = 0, bossRound = 0;
    std::string scriptFileName;
    base::Hash mapId;
    std::string mapFileName;
    int areaMode = 0; // 1: shooting
    bool isLastArea = false;
    bool isFix = false; // the stage brings its own supporter
    std::string weather;
    float radius = 0, height = 0; // how far the players get
};
