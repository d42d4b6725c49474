/*
 * Declares the columns of the memoca table, all of them single texts. The passive skill is given
 * by its id, declared with Names::Skill, so its details are not in this row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Memory cards.
class MemocaTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Text getPassiveSkillId{this, "passiveSkillId", Names::Skill};
};

}

using MemocaTableAccessor = TableFile<MsgPackTable::MemocaTableAccessorBase, "memoca">;
