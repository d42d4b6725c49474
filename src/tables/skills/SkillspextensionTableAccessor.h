/*
 * Types the columns of "skillSpExtension", which hold how one special attack derives others, its
 * hit check, its timing and its effects.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Special attacks that lead to others or have several forms.
class SkillspextensionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Floats getShineColor{this, "shineColor"};
    Texts getExtraSpIds{this, "extraSpIds"};
    Byte getDeriveType{this, "deriveType"};
    Float getDeriveTimeOut{this, "deriveTimeOut"};
    // A small number and not a key, despite its name; a byte goes no higher than 255.
    Byte getDefaultDeriveId{this, "defaultDeriveId"};
    Texts getActivateTriggerIds{this, "activateTriggerIds"};
    Bytes getDeriveIdx{this, "deriveIdx"};
    // A Byte and not a Bool, so it can hold more than two values.
    Byte getUseHitCheck{this, "useHitCheck"};
    Text getHitCheckNode{this, "hitCheckNode"};
    Float getHitCheckRadius{this, "hitCheckRadius"};
    // A list, like releaseSpModeWait, whereas deriveTimeOut is a single number.
    Floats getFinishSpTiming{this, "finishSpTiming"};
    Floats getReleaseSpModeWait{this, "releaseSpModeWait"};
    Floats getTransAmParam{this, "transAmParam"};
    Texts getEffectIds{this, "effectIds"};
    Texts getEffectNodes{this, "effectNodes"};
};

}

using SkillspextensionTableAccessor = TableFile<MsgPackTable::SkillspextensionTableAccessorBase, "skillSpExtension">;
