/*
 * Binds the "voice_actor_list" table, whose rows pair an unsigned number with a name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Names of the voice actors.
class Voice_Actor_ListTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    UInt getId{this, "id"};
    Text getName{this, "name"};
};

}

using Voice_Actor_ListTableAccessor = TableFile<MsgPackTable::Voice_Actor_ListTableAccessorBase, "voice_actor_list">;
