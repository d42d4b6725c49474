/*
 * Declares the columns of the stamp_chat_image table, which leads from a stamp's id to the name of
 * its texture, declared with Names::Bundle.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Stamps of the battle-room chat.
class Stamp_Chat_ImageTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getTextureName{this, "textureName", Names::Bundle};
};

}

using Stamp_Chat_ImageTableAccessor = TableFile<MsgPackTable::Stamp_Chat_ImageTableAccessorBase, "stamp_chat_image">;
