/*
 * Lays out the frontier table, which supplies a name, two banners and a sorting value.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Frontiers.
class FrontierTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Being a Float, it lets a row be placed at 1.5, between 1 and 2, without renumbering the
    // others.
    Float getSortPriority{this, "sortPriority"};
    Text getName{this, "name"};
    Text getBanner{this, "banner", Names::Bundle};
    Text getStageBanner{this, "stageBanner", Names::Bundle}; // above its battles, where no words are wanted
};

}

using FrontierTableAccessor = TableFile<MsgPackTable::FrontierTableAccessorBase, "frontier">;
