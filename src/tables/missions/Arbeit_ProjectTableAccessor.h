/*
 * Binds the text columns of the arbeit_project table to members that are called with a row's key,
 * like functions.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Projects that side jobs belong to.
class Arbeit_ProjectTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // The base class is constructed before these members, so a column can already use it when it
    // takes this.
    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
};

}

using Arbeit_ProjectTableAccessor = TableFile<MsgPackTable::Arbeit_ProjectTableAccessorBase, "arbeit_project">;
