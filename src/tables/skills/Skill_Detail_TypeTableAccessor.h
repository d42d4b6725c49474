/*
 * Types the columns of "skill_detail_type".
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How the buff list words each kind of skill effect.
class Skill_Detail_TypeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // A number, so it isn't declared like the Text ids of the other skill tables.
    Float getId{this, "id"};
    // Name and description each come in two wordings, one for up and one for down.
    Text getNameUp{this, "nameUp"};
    Text getNameDown{this, "nameDown"};
    Text getDescUp{this, "descUp"};
    Text getDescDown{this, "descDown"};
    Int getBuffSign{this, "buffSign"};
};

}

using Skill_Detail_TypeTableAccessor = TableFile<MsgPackTable::Skill_Detail_TypeTableAccessorBase, "skill_detail_type">;
