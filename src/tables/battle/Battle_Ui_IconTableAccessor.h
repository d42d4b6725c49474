/*
 * Typed columns of the `battle_ui_icon` table, giving each status its picture, an integer priority
 * and whether it is positive.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Status icons.
class Battle_Ui_IconTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getIcon{this, "icon", Names::StatusPicture};
    Bool getIsPositive{this, "isPositive"};
    Int getPriority{this, "priority"};
};

}

using Battle_Ui_IconTableAccessor = TableFile<MsgPackTable::Battle_Ui_IconTableAccessorBase, "battle_ui_icon">;
