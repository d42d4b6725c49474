/*
 * Types the columns of the "skillDetail" table; "skillPassive" refers to such details by id in its
 * detailList.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Single effects that passive skills are made of.
class SkilldetailTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getNotify{this, "notify"};
    Text getHudIconId{this, "hudIconId", Names::StatusIcon};
    Int getTag{this, "tag"};
    Int getTagPriority{this, "tagPriority"};
    Int getType{this, "type"};
    // The number form; valueStr is a text column of its own beside it.
    Float getValue{this, "value"};
    Text getValueStr{this, "valueStr"};
    // A list, so one effect can name several targets.
    Ints getTarget{this, "target"};
};

}

using SkilldetailTableAccessor = TableFile<MsgPackTable::SkilldetailTableAccessorBase, "skillDetail">;
