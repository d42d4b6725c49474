/*
 * Declares the columns of the nameplate table, all of them single texts. The icon columns are
 * declared without Names::Bundle, unlike the icon of the tutorial_hitokoe table.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Name plates over characters at home.
class NameplateTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getNameRuby{this, "nameRuby"};
    Text getHandleIcon{this, "handleIcon"};
    Text getHandleName{this, "handleName"};
    Text getMiniIcon{this, "miniIcon"};
};

}

using NameplateTableAccessor = TableFile<MsgPackTable::NameplateTableAccessorBase, "nameplate">;
