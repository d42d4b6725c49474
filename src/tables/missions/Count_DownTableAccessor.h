/*
 * Exposes the count_down table, which gives a count-down its prefab and a message.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Count-downs to an event.
class Count_DownTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Marked as a bundle name, unlike the message below, which is plain text.
    Text getPrefabName{this, "prefabName", Names::Bundle};
    Text getRwdWinMessage{this, "rwdWinMessage"};
};

}

using Count_DownTableAccessor = TableFile<MsgPackTable::Count_DownTableAccessorBase, "count_down">;
