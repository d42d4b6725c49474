/*
 * Typed columns of the `battleNavigatorVoice001` table, which give the voice id for the key of a
 * line.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Single lines of the navigator.
class Battlenavigatorvoice001TableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getVoiceId{this, "voiceId"};
};

}

using Battlenavigatorvoice001TableAccessor =
    TableFile<MsgPackTable::Battlenavigatorvoice001TableAccessorBase, "battleNavigatorVoice001">;
