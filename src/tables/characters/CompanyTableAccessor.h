/*
 * Ties the company table to typed column readers, of which icon alone carries a name kind,
 * Names::Bundle, besides its column name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Makers of armaments, costumes and accessories.
class CompanyTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getIcon{this, "icon", Names::Bundle};
};

}

using CompanyTableAccessor = TableFile<MsgPackTable::CompanyTableAccessorBase, "company">;
