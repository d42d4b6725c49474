/*
 * Maps the numeric ids of the bingo_mission_questtype table to message ids.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Names of quest types in bingo missions.
class Bingo_Mission_QuesttypeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // The id is a Float here, while the category table next to it has text ids.
    Float getId{this, "id"};
    Text getMsgId{this, "msgId"};
};

}

using Bingo_Mission_QuesttypeTableAccessor =
    TableFile<MsgPackTable::Bingo_Mission_QuesttypeTableAccessorBase, "bingo_mission_questtype">;
