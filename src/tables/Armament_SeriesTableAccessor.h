/*
 * Describes a plain row of id, name and description, with a sort priority read as a Float.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Series of armaments.
class Armament_SeriesTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Float getSortPriority{this, "sortPriority"};
};

}
