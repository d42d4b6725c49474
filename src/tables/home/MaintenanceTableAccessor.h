/*
 * Declares the columns of the maintenance table. The id is a Float here, not a text, and onServer
 * is a Bool.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Texts about maintenance.
class MaintenanceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Bool getOnServer{this, "onServer"};
};

}

using MaintenanceTableAccessor = TableFile<MsgPackTable::MaintenanceTableAccessorBase, "maintenance">;
