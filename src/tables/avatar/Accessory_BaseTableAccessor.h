/*
 * Binds the columns of `accessory_base` to typed members. Some of them take a third argument from
 * `Names` besides the column's name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Accessories.
class Accessory_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Id getAttachmentId{this, "attachmentId"};
    UInt getRegionMask{this, "regionMask"};
    // `weapon_base` declares its `actressId` without a `Names` argument, so the two declarations
    // can't simply be copied from one table to the other.
    Id getActressId{this, "actressId", Names::Actress};
    Bool getIsDefault{this, "isDefault"};
    UInt getCost{this, "cost"};
    Text getHairId{this, "hairId"};
    Text getFaceId{this, "faceId"};
    Byte getSortFlag{this, "sortFlag"};
    // A text column can take a `Names` argument too, not just an `Id`.
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
    Id getNameplateId{this, "nameplateId", Names::Nameplate};
    Bool getIsExcludedBattle{this, "isExcludedBattle"};
    Id getCompany{this, "company", Names::Company};
};

}

using Accessory_BaseTableAccessor = TableFile<MsgPackTable::Accessory_BaseTableAccessorBase, "accessory_base">;
