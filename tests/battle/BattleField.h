#pragma once
#include "battle/Battle.h"
#include "battle/areas/BattleAreaInfo.h"
#include "tests/battle/Field.h"
#include <map>

class AreaFinishCondition;
class AreaManager;
class BattleResult;
class BattleStartSetting;
class WaveManager;

// A field with a battle on it, of which nobody tells the server: it stands where the server's answer would come. Tests
// lead its waves themselves. The stage "stage_test" has the areas of `waves`; their groups are empty, and units that
// are put into one keep it open.
class BattleField : public Field {
protected:
    BattleField();

    void begin(std::vector<std::string> waves = {"{}"}); // wave tables, one for each area
    void beginArea(int area);                            // loads it and lets its waves come
    UnitBase* addTo(const std::string& group, int member);
    void remove(UnitBase* unit);

    Battle* battle = nullptr;
    AreaManager* area = nullptr;
    WaveManager* waves = nullptr;
    AreaFinishCondition* rules = nullptr;
    std::shared_ptr<BattleStartSetting> setting;
    std::shared_ptr<BattleResult> result;
    BattleAreaInfo areaInfo;
    float areaRandom = 0;                      // which boss comes
    std::map<std::string, base::Bytes> tables; // in place of the sample world's
};
