#pragma once
#include "battle/BattleStartSetting.h"

namespace Pages::Frame::StageResult {

// What the tables tell of the quest that is played: a section, or a hex of a frontier.
struct PlayedQuest {
    PlayedQuest(int questType, const BattleStartSetting::QuestInfo& quest);
    std::string name; // as the player reads it
    std::string afterScriptId;
    base::Hash tips;
};

}
