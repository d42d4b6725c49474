/*
 * Declares the columns of the badge_category table, where a text id stands beside a code stored as
 * a Float.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Kinds of badges.
class Badge_CategoryTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getCode{this, "code"};
};

}

using Badge_CategoryTableAccessor = TableFile<MsgPackTable::Badge_CategoryTableAccessorBase, "badge_category">;
