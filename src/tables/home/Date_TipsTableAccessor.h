/*
 * Declares the columns of the date_tips table. Texture names form a list, and both ends of the
 * period are Date columns rather than texts.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Tips of certain days.
class Date_TipsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getTexName{this, "texName", Names::Bundle};
    Date getFromDate{this, "fromDate"};
    Date getToDate{this, "toDate"};
};

}

using Date_TipsTableAccessor = TableFile<MsgPackTable::Date_TipsTableAccessorBase, "date_tips">;
