#pragma once
#include "battle/BattleStartSetting.h"
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/QuestType.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

// Which stage a briefing is about.
struct OpenParam {
    enum class PlayStatus { New, Played, Clear, Complete };
    virtual ~OpenParam() = default;
    bool isCleared() const { return playStatus == PlayStatus::Clear || playStatus == PlayStatus::Complete; }

    const QuestType* questType = nullptr;
    std::string stageId;
    std::optional<std::vector<BattleStartSetting::Mission>> stageMission;
    std::string chapTitle, secTitle; // as the player reads them
    std::string beforeScript;        // a story that comes first; empty or "none": none
    std::optional<int64_t> expireAt;
    PlayStatus playStatus = PlayStatus::New;
};

// A section of the story or of an event.
struct OpenParamQuest : OpenParam {
    static std::shared_ptr<const OpenParamQuest>
    create(const QuestType* questType, const WebApi::Decoder::CommonQuestSectionType& data, Difficulty difficulty);

    WebApi::Decoder::CommonQuestSectionType data;
    Difficulty difficulty = Difficulty::Normal;
    WebApi::Decoder::CommonQuestLevelType lvData; // of that difficulty
};

// A hex of a frontier map.
struct OpenParamFrontier : OpenParam {
    using Buff = std::shared_ptr<const FrontierMap::BuffData>;
    struct Hex {
        const QuestType* questType;
        std::optional<int64_t> expireAt;
        std::string mapId;
        int64_t hexIdIndex;
        Buff buff;
        bool isClear;
    };
    static std::shared_ptr<const OpenParamFrontier> create(const Hex& hex);

    base::Hash froId, hexId;
    std::string mapId;
    int64_t hexIdIndex = 0;
    Buff buff;
    int supType = 0;                     // Quest_LevelTableAccessor::SupportType
    base::Hash areaEATblId, bossEATblId; // attributes that the hex lays over its enemies; 0: none
};

}
