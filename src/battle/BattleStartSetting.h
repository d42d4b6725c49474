#pragma once
#include "base/Hash.h"
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

class Stage_Data_TableAccessor;
namespace UserData {
class Chara;
class Unit;
class User;
}

// With whom and where a battle begins. A screen makes it and leaves it in the user status; the server's answer to the
// start of the stage puts the party into it.
class BattleStartSetting {
public:
    struct QuestNmlInfo {
        std::string secId;
        int level = 1;
    };
    struct QuestFroInfo {
        base::Hash froId;
        std::string mapId;
        int64_t hexIdx = 0;
    };
    using QuestInfo = std::variant<std::monostate, QuestNmlInfo, QuestFroInfo>;
    struct Mission {
        base::Hash idHash;
        std::string text;
        bool isCleard = false;
    };
    struct PerfectInfo {
        int num = 0, chain = 0, max = 0; // successes, those in a row, and how many bring gacha points
    };
    using Characters = std::vector<std::pair<int, std::shared_ptr<UserData::Chara>>>; // each with her slot

    bool IsFrontierMode() const { return questType == 140 || questType == 150 || questType == 160; }
    // All slots anew. A supporter takes the first free one, where there is any.
    void updateBattleStartSettingParty(const Characters& party, std::shared_ptr<UserData::Chara> supporter);

    bool isDebugMode = false, isOnlineMode = false, isScenarioSkip = false;
    int questType = 110;
    QuestInfo questInfo;
    int partyIndex = 0;
    std::optional<int64_t> supporterId;
    std::string stageCode; // row of the stage table
    std::shared_ptr<Stage_Data_TableAccessor> stageTable;
    std::vector<std::shared_ptr<UserData::Unit>> playerSettings{4}; // by slot; null: nobody
    std::vector<std::shared_ptr<UserData::User>> userInfos;         // of the room, by slot
    std::optional<std::vector<Mission>> missions;
    int supportType = 2;
    PerfectInfo perfectInfo;
};
