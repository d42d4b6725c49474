#pragma once
#include "base/Hash.h"
#include "net/webapi/wire/QuestKind.h"
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

class Actress_Start_Stage_DemoTableAccessor;
class Stage_Data_TableAccessor;
namespace Pages::Frame::QuestTop::SubPages::FrontierMap {
class BuffData;
}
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
        std::shared_ptr<const Pages::Frame::QuestTop::SubPages::FrontierMap::BuffData> buff = nullptr; // of the hex
    };
    using QuestInfo = std::variant<std::monostate, QuestNmlInfo, QuestFroInfo>;
    struct Mission {
        base::Hash idHash;
        std::string text;
        bool isCleard = false;
    };
    struct levelOffset {
        int zakoLevel = -1, bossLevel = -1, zakoRound = -1, bossRound = -1;
    };
    struct PerfectInfo {
        int num = 0, chain = 0, max = 0; // successes, those in a row, and how many bring gacha points
    };
    using Kind = WebApi::QuestKind;
    using Characters = std::vector<std::pair<int, std::shared_ptr<UserData::Chara>>>; // each with her slot

    bool IsTutorialMode() const { return stageCode.starts_with("stage_tutorial"); }
    bool IsTutorialFirstStage() const { return stageCode == "stage_tutorial_01_01_01_1"; }
    bool IsPractice() const;
    bool IsStoryMode() const { return questType == Kind::SingleQuest || questType == Kind::FrontierStory; }
    bool IsFrontierMode() const {
        return questType == Kind::FrontierQuest || questType == Kind::FrontierEvent || questType == Kind::FrontierStory;
    }
    bool IsPermanentFrontier() const { return questType == Kind::FrontierQuest; }
    const std::vector<base::Hash>* buffParams() const; // null: no frontier
    int getMotionType(int playerSlot) const;           // 1: she has a start of her own
    int ZakoLevel() const { return level.zakoLevel; }
    int BossLevel() const { return level.bossLevel; }
    int ZakoRound() const { return level.zakoRound; }
    int BossRound() const { return level.bossRound; }
    const Stage_Data_TableAccessor& StageTable() const; // that of all stages where none is given
    const Actress_Start_Stage_DemoTableAccessor& ActressDemoTable() const;

    // All slots anew. A supporter takes the first free one, where there is any.
    void updateBattleStartSettingParty(const Characters& party, std::shared_ptr<UserData::Chara> supporter);

    bool isDebugMode = false, isOnlineMode = false, isScenarioSkip = false;
    int questType = Kind::SingleQuest;
    QuestInfo questInfo;
    int partyIndex = 0;
    std::optional<int64_t> supporterId;
    std::string supporterName;
    std::shared_ptr<UserData::Chara> supporter;                     // whom that player lends
    std::string stageCode;                                          // row of the stage table
    int areaNo = 0;                                                 // to begin with, for developers
    std::vector<std::shared_ptr<UserData::Unit>> playerSettings{4}; // by slot; null: nobody
    bool isPresetBattle = false;
    std::vector<std::shared_ptr<UserData::User>> userInfos; // of the room, by slot
    std::optional<std::vector<Mission>> missions;
    std::string chapterName, sectionName;
    mutable std::shared_ptr<Stage_Data_TableAccessor> stageTable;
    mutable std::shared_ptr<Actress_Start_Stage_DemoTableAccessor> actressDemoTable;
    int supportType = 2; // 0 nobody, 1 the stage's own, 2 a player's, 3 both
    levelOffset level;
    PerfectInfo perfectInfo;
    bool isCleared = false; // before this battle

    // How a party goes from one battle into the next, where battles come in a row (Battle::isEnableMarch).
    struct StockCharaData {
        base::Hash charaBaseHash;
        bool isEnable = false;
        float maxHp = 0, hp = 0;
        int topSkillCount = 0, bottomSkillCount = 0, SPSkillCount = 0;

        void init(const UserData::Unit& unit);
        void refresh(float rate, int count);
    };
    struct PartyData {
        std::vector<std::optional<StockCharaData>> stock =
            std::vector<std::optional<StockCharaData>>(4, StockCharaData());

        StockCharaData* getStockData(int index);
        StockCharaData* searchStockData(base::Hash charaId);
    };
    struct MarchData {
        bool isInit = false;
        PartyData party;

        void init(const BattleStartSetting& setting);
        void pushPlayerUnitStatus();
        void popPlayerUnitStatus();
        void resetPlayerUnitStatus(const BattleStartSetting& setting);
        void refresh(float rate, int count);
        StockCharaData* searchStockData(base::Hash charaId) { return party.searchStockData(charaId); }
    };
    static MarchData march;
};
