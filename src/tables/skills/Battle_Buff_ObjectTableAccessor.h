#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the defeat of an enemy kind earns: buffs for the stage, extra time and how it is announced.
class Battle_Buff_ObjectTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    SByte getTiming{this, "timing"};
    Text getMessageId{this, "messageId"};
    Int getDefeatNum{this, "defeatNum"};
    Int getIncidenceNum{this, "incidenceNum"};
    Float getProbability{this, "probability"};
    Int getActivateLimit{this, "activateLimit"};
    Float getAddQuestTime{this, "addQuestTime"};
    Ids getBuffs{this, "buffs", Names::PassiveSkill};
};

}

using Battle_Buff_ObjectTableAccessor =
    TableFile<MsgPackTable::Battle_Buff_ObjectTableAccessorBase, "battle_buff_object">;
