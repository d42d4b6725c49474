/*
 * Declares the columns of the tutorial_flag table. The row's text id and the numeric flagId are
 * separate values and must not be mixed up.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a player has been told once.
class Tutorial_FlagTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getFlagId{this, "flagId"};
    Bool getOnServer{this, "onServer"};
};

}

using Tutorial_FlagTableAccessor = TableFile<MsgPackTable::Tutorial_FlagTableAccessorBase, "tutorial_flag">;
