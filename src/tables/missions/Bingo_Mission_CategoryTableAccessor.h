/*
 * Links a mission category of the bingo_mission_category table to a message id and the types of
 * its arguments.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How missions of a bingo card are worded.
class Bingo_Mission_CategoryTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getMsgId{this, "msgId"};
    // Comes as hashes, so compare with hashed words, not with text.
    Ids getArgTypes{this, "argTypes"};
};

}

using Bingo_Mission_CategoryTableAccessor =
    TableFile<MsgPackTable::Bingo_Mission_CategoryTableAccessorBase, "bingo_mission_category">;
