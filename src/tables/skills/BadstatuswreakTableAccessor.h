/*
 * Types the columns of "badStatusWreak", two lists beside an id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What ailments a bullet brings on.
class BadstatuswreakTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Ailments are named by text here, not by number as in "badStatusResist".
    Texts getStatusIds{this, "statusIds"};
    Floats getValues{this, "values"};
};

}

using BadstatuswreakTableAccessor = TableFile<MsgPackTable::BadstatuswreakTableAccessorBase, "badStatusWreak">;
