/*
 * Lays out the "update_quest_part" table column by column; TableFile joins this layout to the name
 * of the table.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Parts of the quests beside the story.
class Update_Quest_PartTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getIndex{this, "index"};
    Float getSortPriority{this, "sortPriority"};
    Bool getIsMulti{this, "isMulti"};
    Text getName{this, "name"};
    // A Float although its name reads like a flag, so it can't be treated like the Bool isMulti.
    Float getEnable{this, "enable"};
    Texts getInPart{this, "inPart"};
    Text getBanner{this, "banner", Names::Bundle};
};

}

using Update_Quest_PartTableAccessor = TableFile<MsgPackTable::Update_Quest_PartTableAccessorBase, "update_quest_part">;
