/*
 * Ties the getters to achievement_category2message, which leads from an id, read here as a number,
 * to the id of a message.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How achievements are worded.
class Achievement_Category2MessageTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getMessageId{this, "messageId"};
};

}

using Achievement_Category2MessageTableAccessor =
    TableFile<MsgPackTable::Achievement_Category2MessageTableAccessorBase, "achievement_category2message">;
