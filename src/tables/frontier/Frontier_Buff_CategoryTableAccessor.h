/*
 * Lays out the frontier_buff_category table, which keeps separate names and descriptions for the
 * up and down forms.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Kinds of frontier buffs.
class Frontier_Buff_CategoryTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getNameUp{this, "nameUp"};
    Text getNameDown{this, "nameDown"};
    Text getDescUp{this, "descUp"};
    Text getDescDown{this, "descDown"};
    // Kept apart from the texts, so choosing between the Up and Down columns is left to the
    // caller.
    Int getBuffSign{this, "buffSign"};
};

}

using Frontier_Buff_CategoryTableAccessor =
    TableFile<MsgPackTable::Frontier_Buff_CategoryTableAccessorBase, "frontier_buff_category">;
