/*
 * Reads quest levels and adds two conveniences to the raw columns: the missions as one list, and
 * the support type as an enum. The base class holds the columns, the derived class builds its list
 * in the constructor, and the template at the end ties a table name to a type. Frontier levels use
 * the derived class directly, so their table name is given at run time.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Levels of a section: the stage or the script that each plays.
class Quest_LevelTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getClearCount{this, "clearCount"};
    Text getQuestId{this, "questId"};
    // Three single columns, which the derived class joins in the order 1, 2, 3.
    Id getStageMission1{this, "stageMission1"};
    Id getStageMission2{this, "stageMission2"};
    Id getStageMission3{this, "stageMission3"};
    // Pairs by position with firstRewardCounts; the complete rewards further down work the same
    // way.
    Ids getFirstRewardCatalogIds{this, "firstRewardCatalogIds", Names::Good};
    UInts getFirstRewardCounts{this, "firstRewardCounts"};
    Short getSupportType{this, "supportType"};
    UShort getRecomLv{this, "recomLv"};
    // Text, unlike the first rewards, which are hashes. Counts, ratios and groups follow it
    // position by position.
    Texts getCommonDropCatalogIds{this, "commonDropCatalogIds", Names::Good};
    Floats getCommonDropCounts{this, "commonDropCounts"};
    Floats getCommonDropRatios{this, "commonDropRatios"};
    Texts getCommonDropGroups{this, "commonDropGroups"};
    Text getDropReward{this, "dropReward"};
    Text getStageReward{this, "stageReward", Names::StageReward};
    Ids getCompleteRewardCatalogIds{this, "completeRewardCatalogIds", Names::Good};
    UInts getCompleteRewardCounts{this, "completeRewardCounts"};
};

}

class Quest_LevelTableAccessor : public MsgPackTable::Quest_LevelTableAccessorBase {
public:
    // The order is part of the data format: 0 is NoSupport, 1 ForceNPC, 2 Player and 3
    // PlayerAndNPC. Add new values at the end. The cast does not check the range, so a 7 in the
    // table matches no enumerator.
    enum class SupportType : int16_t { NoSupport, ForceNPC, Player, PlayerAndNPC };

    explicit Quest_LevelTableAccessor(const std::string& tableName);

    // For a known id the reference points into missions_, so it must not outlive this accessor.
    const std::vector<base::Hash>& getStageMission(base::Hash id) const; // three; none, and reported, without a row
    // Hides the column of the same name in the base class; the qualified name is needed to reach
    // the column and not this method again.
    SupportType getSupportType(std::string_view key) const {
        return static_cast<SupportType>(Quest_LevelTableAccessorBase::getSupportType(key));
    }
    SupportType getSupportType(base::Hash id) const {
        return static_cast<SupportType>(Quest_LevelTableAccessorBase::getSupportType(id));
    }

private:
    // Index i belongs to the row for which placeOf gives i.
    std::vector<std::vector<base::Hash>> missions_; // in the order of the rows
};

// Makes the table name part of the type, so each table gets its own class that can be built
// without arguments.
template <TableName name>
class Quest_LevelFile : public Quest_LevelTableAccessor {
public:
    using Layout = MsgPackTable::Quest_LevelTableAccessorBase;
    // Passes the one table name to a callback, so generic code can learn it without building the
    // accessor.
    static void eachName(auto&& each) { each(name.text); }

    Quest_LevelFile() : Quest_LevelTableAccessor(name.text) {}
};
using Story_Quest_LevelTableAccessor = Quest_LevelFile<"story_quest_level">;
using Update_Quest_LevelTableAccessor = Quest_LevelFile<"update_quest_level">;
using Update_Ev_Sgl_Quest_LevelTableAccessor = Quest_LevelFile<"update_ev_sgl_quest_level">;
using Frontier_LevelTableAccessor = Quest_LevelTableAccessor;
using Update_Ev_Mlt_Quest_LevelTableAccessor = Quest_LevelFile<"update_ev_mlt_quest_level">;
