/*
 * Typed columns of `attackEventEffectSet`: one effect but a list of sounds for each row, the
 * sounds given as text with Names::Sound.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Melee effects by the attribute of the attack.
class AttackeventeffectsetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getEffectId{this, "effectId"};
    Texts getSeIds{this, "seIds", Names::Sound};
};

}

using AttackeventeffectsetTableAccessor =
    TableFile<MsgPackTable::AttackeventeffectsetTableAccessorBase, "attackEventEffectSet">;
