/*
 * Describes a row that sets the conditions of a scenario (points, sections, an actress or unit
 * with rarity and level) beside its script and its lists of catalog ids and counts.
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
    Text getRequiredSections{this, "requiredSections"};
    Id getTarget{this, "target"};
    Byte getTargetActressRarity{this, "targetActressRarity"};
    Byte getTargetActressLevel{this, "targetActressLevel"};
    Id getTargetUnit{this, "targetUnit"};
    Byte getTargetUnitLevel{this, "targetUnitLevel"};
    Text getActressScenarioScript{this, "actressScenarioScript"};
    Ids getCatalogIds{this, "catalogIds"};
    // A list of its own, apart from catalogIds; nothing in this layout ties the two lengths
    // together.
    Longs getCounts{this, "counts"};
    Text getButton{this, "button"};
    Id getTips{this, "tips"};
};

}
