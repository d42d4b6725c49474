#include "battle/BattleStartSetting.h"
#include "core/Diagnostics.h"
#include "user/Unit.h"
#include <algorithm>

void BattleStartSetting::updateBattleStartSettingParty(const Characters& party,
                                                       std::shared_ptr<UserData::Chara> supporter) {
    std::fill(playerSettings.begin(), playerSettings.end(), nullptr);
    for (auto& [slot, chara] : party) {
        if (slot >= 0 && slot < int(playerSettings.size()))
            playerSettings[size_t(slot)] = std::make_shared<UserData::Unit>(chara, false);
        else
            Diagnostics::Error::stop("no party has a slot " + std::to_string(slot));
    }
    auto free = std::find(playerSettings.begin(), playerSettings.end(), nullptr);
    if (supporter && free != playerSettings.end()) *free = std::make_shared<UserData::Unit>(std::move(supporter), true);
}

BattleStartSetting::MarchData BattleStartSetting::march;
