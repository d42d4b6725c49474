#include "battle/BattleDivisionSetting.h"
#include "core/Singleton.h"
#include "tables/battle/BattledivisionsettingTableAccessor.h"

BattleDivisionSetting BattleDivisionSetting::getDivisionSetting(DivisionType type) {
    const auto table = Singleton<BattledivisionsettingTableAccessor>::Instance();
    const char* row = divitionIdToParamId(type);
    if (!table->containsKey(row)) return {};
    BattleDivisionSetting setting;
    setting.accelRatio = table->getAccelRatio(row);
    setting.decelRatio = table->getDecelRatio(row);
    setting.dashStaminaSec = table->getDashStaminaSec(row);
    setting.dashForceMax = table->getDashForceMax(row);
    setting.dashStartForceMax = table->getDashStartForceMax(row);
    setting.dashStartSec = table->getDashStartSec(row);
    setting.staminaRecoverSec = table->getStaminaRecoverSec(row);
    setting.staminaRecoverWait = table->getStaminaRecoverWait(row);
    setting.legTypeId = divisionTypeToTypeId(type);
    return setting;
}
