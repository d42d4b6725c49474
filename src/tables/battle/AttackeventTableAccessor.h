/*
 * Typed columns of the `attackEvent` table, one row for each event, with its timing, type, effect,
 * sounds and placement.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The moments of a melee motion: hits, moves, effects and sounds.
class AttackeventTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getWeaponId{this, "weaponId"};
    Text getMotionId{this, "motionId", Names::Motion};
    // A list of small numbers, while the other ids here are text, Float or lists of text.
    Bytes getVarIds{this, "varIds"};
    Float getEventId{this, "eventId"};
    Float getEventTiming{this, "eventTiming"};
    Float getEventType{this, "eventType"};
    SByte getJustAttack{this, "justAttack"};
    Text getEffectId{this, "effectId"};
    Texts getSeIds{this, "seIds", Names::Sound};
    Text getOverrideEffectSet{this, "overrideEffectSet"};
    Float getSkillPointRatio{this, "skillPointRatio"};
    Float getAttach{this, "attach"};
    Text getNode{this, "node"};
    // Offset, rotation and scale are plain float lists, and their length is not checked here.
    Floats getOffset{this, "offset"};
    Floats getRotation{this, "rotation"};
    Floats getScale{this, "scale"};
    Float getValue{this, "value"};
    // A list, whereas eventTiming is a single number.
    Floats getRepeatTiming{this, "repeatTiming"};
    Float getPoolSize{this, "poolSize"};
};

}

using AttackeventTableAccessor = TableFile<MsgPackTable::AttackeventTableAccessorBase, "attackEvent">;
