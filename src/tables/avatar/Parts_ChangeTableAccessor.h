#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Accessories that change the body part of a costume.
class Parts_ChangeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getAccesoryList{this, "accesoryList"};
    Texts getChangeIdList{this, "changeIdList"};
};

}

using Parts_ChangeTableAccessor = TableFile<MsgPackTable::Parts_ChangeTableAccessorBase, "parts_change">;
