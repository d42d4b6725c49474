/*
 * Lays out the gacha_group_pack table, which holds the banners of a shared menu entry.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Gachas that share one entry of the menu.
class Gacha_Group_PackTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getBanner{this, "banner", Names::Bundle};
    Text getBannerInside{this, "bannerInside", Names::Bundle};
    // Gives the starting state from the table, not whether the entry is open now.
    Bool getMenuDefaultOpen{this, "menuDefaultOpen"};
};

}

using Gacha_Group_PackTableAccessor = TableFile<MsgPackTable::Gacha_Group_PackTableAccessorBase, "gacha_group_pack">;
