#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Quests after which the player is asked for a review.
class ReviewTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getTargetId{this, "targetId"};
    Id getTargetIdAndroid{this, "targetIdAndroid"};
    Id getTargetIdIPhone{this, "targetIdIPhone"};
};

}

using ReviewTableAccessor = TableFile<MsgPackTable::ReviewTableAccessorBase, "review">;
