/*
 * Types the columns of "skillPassive", in which a row ties a list of effects to the triggers that
 * start and end them, and to the sound and visual effects that go with them.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Skills that act while their triggers hold.
class SkillpassiveTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Byte getRare{this, "rare"};
    Text getIcon{this, "icon", Names::Bundle};
    Ids getDetailList{this, "detailList", Names::SkillDetail};
    Bools getTriggerSyncFlags{this, "triggerSyncFlags"};
    Bool getOverwriteEffectTime{this, "overwriteEffectTime"};
    Float getEffectTime{this, "effectTime"};
    // Whole numbers only, unlike the Float of the same name in "skillActive".
    Int getActivateLimit{this, "activateLimit"};
    Int getCheckTiming{this, "checkTiming"};
    Float getTargetRange{this, "targetRange"};
    // Kept apart from deactivateTriggerList, so a skill can end on other conditions than those
    // that start it.
    Ids getActivateTriggerList{this, "activateTriggerList", Names::SkillTrigger};
    Ids getDeactivateTriggerList{this, "deactivateTriggerList", Names::SkillTrigger};
    // Reads as a hash here, while "skillActive" declares the same name as Text.
    Id getEffSeId{this, "effSeId", Names::Sound};
    Text getEffOneShotTemplate{this, {"effOneShotTemplate", 0x75758609}, Names::Bundle};
    Text getEffTemplate{this, {"effTemplate", 0x1e7b51cf}, Names::Bundle};
    Texts getEffNodes{this, "effNodes"};
    Texts getOneshotNodeEffects{this, "oneshotNodeEffects"};
    // A list of Floats, as is effScale; the layout doesn't fix how many numbers it has.
    Floats getEffOffset{this, "effOffset"};
    Floats getEffScale{this, "effScale"};
    // A list despite the singular name.
    Ids getAdditionalPassiveId{this, "additionalPassiveId"};
};

}

using SkillpassiveTableAccessor = TableFile<MsgPackTable::SkillpassiveTableAccessorBase, "skillPassive">;
