#pragma once
#include "base/Value.h"
#include "battle/BattleStartSetting.h"
#include <array>

// What a battle or a mini game brought. The result pages read it.
class BattleResult {
public:
    // The server's answer to the end of the stage, as it came: rewards, and the player before and after.
    struct EndBattleData {
        base::Value answer;
    };

    bool isPlayed = false, isScenarioSkip = false, isCleared = false;
    int questType = 0;
    BattleStartSetting::QuestInfo questInfo;
    std::string gameId; // by which the server knows this play
    std::shared_ptr<const EndBattleData> endBattle;
    base::Value missionProg; // of the stage's missions; null after a frontier
    bool canFollow = false;  // the supporter
    std::vector<std::shared_ptr<UserData::User>> userInfos;
    std::vector<std::shared_ptr<UserData::Unit>> playerSettings;
    std::array<bool, 4> isActives{}; // the slots with somebody in them
    int myPlayerNum = 0;             // the player's own slot
};
