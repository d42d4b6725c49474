/*
 * Lays out the npc_ai table, whose columns aiType, aiTime and aiPos match those of the character
 * table in name and type.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How a computer-controlled unit uses its special attack.
class Npc_AiTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getAiType{this, "aiType"};
    Float getAiTime{this, "aiTime"};
    Floats getAiPos{this, "aiPos"};
};

}

using Npc_AiTableAccessor = TableFile<MsgPackTable::Npc_AiTableAccessorBase, "npc_ai">;
