#include "battle/BattleResult.h"

void BattleResult::setParty(const BattleStartSetting& setting) {
    userInfos = setting.userInfos;
    playerSettings = setting.playerSettings;
    for (size_t i = 0; i < isActives.size(); i++) isActives[i] = i < playerSettings.size() && playerSettings[i];
}
