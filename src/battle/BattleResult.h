#pragma once
#include "base/Value.h"
#include "battle/BattleStartSetting.h"
#include <array>

class BattleScoreInfo;
class EndBattleData;

// What a battle or a mini game brought. The result pages read it. There is one; each battle writes into it, and what it
// doesn't write is still the last one's.
class BattleResult {
public:
    using EndBattleData = ::EndBattleData;

    bool isPlayed = false, isScenarioSkip = false, isCleared = false;
    int questType = 0;
    BattleStartSetting::QuestInfo questInfo;
    std::string gameId; // by which the server knows this play
    int totalScore = 0;
    float totalTime = 0; // whole seconds
    std::shared_ptr<const BattleScoreInfo> scoreInfo;
    std::shared_ptr<const EndBattleData> endBattle;
    base::Value missionProg; // of the stage's missions; null after a frontier
    bool canFollow = false;  // the supporter
    std::vector<std::shared_ptr<UserData::User>> userInfos;
    std::vector<std::shared_ptr<UserData::Unit>> playerSettings;
    std::array<bool, 4> isActives{}; // the slots with somebody in them
    int myPlayerNum = 0;             // the player's own slot

    void setParty(const BattleStartSetting& setting);
};
