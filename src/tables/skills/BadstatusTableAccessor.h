/*
 * Types the columns of the "badStatus" table, so that the timing, damage, recovery and display of
 * one ailment are read with a single key.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Ailments: how they build up, act and pass.
class BadstatusTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getStatusId{this, "statusId"};
    Int getCategory{this, "category"};
    Int getType{this, "type"};
    Int getPriority{this, "priority"};
    // Separate from recoverTime, which is a column of its own.
    Float getTime{this, "time"};
    Float getDecRatio{this, "decRatio"};
    Float getAddThresholdRatio{this, "addThresholdRatio"};
    Float getTapRecover{this, "tapRecover"};
    Float getRecoverTime{this, "recoverTime"};
    Float getBlowOut{this, "blowOut"};
    // The plain value; damageRatio is kept beside it in its own column.
    Float getDamage{this, "damage"};
    Float getDamageRatio{this, "damageRatio"};
    Float getDamageInterval{this, "damageInterval"};
    Text getSkillId{this, "skillId", Names::PassiveSkill};
    Text getEffectId{this, "effectId", Names::Bundle};
    Text getMotionId{this, "motionId", Names::Motion};
    Text getIconId{this, "iconId"};
    // A list tagged as status icons, not to be confused with iconId, which is one untagged text.
    Ids getIconIds{this, "iconIds", Names::StatusIcon};
    Text getSeId{this, "seId", Names::Sound};
};

}

using BadstatusTableAccessor = TableFile<MsgPackTable::BadstatusTableAccessorBase, "badStatus">;
