/*
 * Declares the columns of "actress_scenario" and an accessor that files its rows by actress. The
 * constructor reads the target, the points and the index through the column getters; lookups
 * afterwards go to the map built there.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Scenarios of single actresses and what opens them.
class Actress_ScenarioTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getIndex{this, "index"};
    Int getScenarioGroup{this, "scenarioGroup"};
    Int getScenarioNumber{this, "scenarioNumber"};
    Text getName{this, "name"};
    Long getRequiredPoint{this, "requiredPoint"};
    Long getRequiredLovePoint{this, "requiredLovePoint"};
    Text getRequiredSections{this, "requiredSections", Names::QuestSection};
    // Rows with the same target end up in one list of the map.
    Id getTarget{this, "target"};
    Byte getTargetActressRarity{this, "targetActressRarity"};
    Byte getTargetActressLevel{this, "targetActressLevel"};
    Id getTargetUnit{this, "targetUnit", Names::Card};
    Byte getTargetUnitLevel{this, "targetUnitLevel"};
    Text getActressScenarioScript{this, "actressScenarioScript", Names::Script};
    Ids getCatalogIds{this, "catalogIds", Names::Good};
    Longs getCounts{this, "counts"};
    Text getButton{this, "button", Names::Bundle};
    Id getTips{this, "tips", Names::Tips};
};

}

class Actress_ScenarioTableAccessor
    : public TableFile<MsgPackTable::Actress_ScenarioTableAccessorBase, "actress_scenario"> {
public:
    struct Line {
        // The key of the row, with which the other columns can still be read after a lookup.
        base::Hash id;
        // Filled by position, requiredPoint first and requiredLovePoint second; both are Longs, so
        // the compiler wouldn't notice a swap.
        int64_t ap, lp; // the points of both kinds that open it
    };

    Actress_ScenarioTableAccessor();
    // The reference to a found list points into the map, which only the constructor fills, so it
    // holds as long as the accessor lives.
    const std::vector<Line>& getIdFromActId(base::Hash actId) const; // by index; empty, and reported, without scenarios

private:
    std::unordered_map<base::Hash, std::vector<Line>> act2IdMap_;
};
