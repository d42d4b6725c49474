/*
 * Typed columns of the `facialSetting` table: an id and a type as text, and two independent flags
 * for each row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How blinking treats the shapes of the face.
class FacialsettingTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getType{this, "type"};
    Bool getSyncFlag{this, "syncFlag"};
    Bool getCoexistenceFlag{this, "coexistenceFlag"};
};

}

using FacialsettingTableAccessor = TableFile<MsgPackTable::FacialsettingTableAccessorBase, "facialSetting">;
