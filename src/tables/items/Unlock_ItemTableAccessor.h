/*
 * Gives typed access to unlock_item. The catalog's find does not read it: for UnlockItem it warns
 * and returns an empty text.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Features that are unlocked, as items.
class Unlock_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Id getId{this, "id"};
    Text getName{this, "name"};
    Text getRewardToastMessage{this, "rewardToastMessage"};
};

}

using Unlock_ItemTableAccessor = TableFile<MsgPackTable::Unlock_ItemTableAccessorBase, "unlock_item">;
