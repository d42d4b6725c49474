#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Groups of tips, one of which is shown.
class TipsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getTipsIds{this, "tipsIds", Names::UniversalTips};
};

}

using TipsTableAccessor = TableFile<MsgPackTable::TipsTableAccessorBase, "tips">;
