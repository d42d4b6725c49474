#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Items that grades are raised with.
class Gradeup_ItemTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Id getActressId{this, "actressId"};
};

}
