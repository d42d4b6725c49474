/*
 * Exposes the event_login table: the texts, banner, bonus type and prefab of a login event.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Login events and their sheets.
class Event_LoginTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getTitle{this, "title"};
    Text getMessage{this, "message"};
    Text getPrize{this, "prize"};
    Text getBanner{this, "banner", Names::Bundle};
    Int getBonusType{this, "bonusType"};
    // A Float leaves room between neighbours: 1.5 sorts between 1 and 2 without renumbering the
    // rows.
    Float getSortPriority{this, "sortPriority"};
    Text getPrefabName{this, "prefabName", Names::Bundle};
};

}

using Event_LoginTableAccessor = TableFile<MsgPackTable::Event_LoginTableAccessorBase, "event_login">;
