/*
 * Describes the rows of the "story_quest_part" table as typed columns: each getter is a callable
 * member, tied to its column by name and called with the key of a row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Parts of the main story.
class Story_Quest_PartTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Being a Float, it can take 1.5 to place a part between 1 and 2.
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getIcon{this, "icon", Names::Bundle};
    Text getBanner{this, "banner", Names::Bundle};
    Text getMapPrefab{this, "mapPrefab", Names::Bundle};
};

}

using Story_Quest_PartTableAccessor = TableFile<MsgPackTable::Story_Quest_PartTableAccessorBase, "story_quest_part">;
