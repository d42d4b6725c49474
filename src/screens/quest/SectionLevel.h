#pragma once
#include "battle/BattleStartSetting.h"
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/QuestType.h"

namespace Pages::Frame::QuestTop {

// A section at one of its difficulties: its rows, and what the server says of it.
struct SectionLevel {
    using Section = WebApi::Decoder::CommonQuestSectionType;
    SectionLevel(const Section& section, Difficulty difficulty);

    const QuestType* questType; // null: the game doesn't know it
    base::Hash sectionId, levelId;
    WebApi::Decoder::CommonQuestLevelType record;

    // In the order of the level's row; one without an id stands for an empty place.
    std::vector<BattleStartSetting::Mission> missions() const;
};

}
