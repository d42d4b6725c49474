/*
 * Types the columns of the "npc" table, so that a row's names, icons and voice are read with its
 * key.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Who speaks in scripts without being an actress.
class NpcTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    // Has no Names tag, whereas handleIcon is declared as a bundle name.
    Text getIcon{this, "icon"};
    Text getHandleName{this, "handleName"};
    Text getHandleIcon{this, "handleIcon", Names::Bundle};
    Text getVoiceAB{this, "voiceAB", Names::Voices};
    Text getVoiceId{this, "voiceId"};
};

}

using NpcTableAccessor = TableFile<MsgPackTable::NpcTableAccessorBase, "npc">;
