/*
 * Typed columns of the `costume_base` table, where a few ids and names also carry a Names kind.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Costumes.
class Costume_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getShortDesc{this, "shortDesc"};
    Text getReading{this, "reading"};
    Int getCostumeNumber{this, "costumeNumber"};
    Id getActressId{this, "actressId", Names::Actress};
    // The member and its column have different names here. The string is what must agree with the
    // table, so renaming the member is harmless while changing the string is not.
    Float getHipPitchF{this, "pantyPitchF"};
    Float getHipPitchB{this, "pantyPitchB"};
    Ids getDefaultAccessories{this, "defaultAccessories"};
    Text getHairId{this, "hairId"};
    Text getFaceId{this, "faceId"};
    Text getResourceIcon{this, "resourceIcon", Names::Bundle};
    Id getCompany{this, "company", Names::Company};
};

}

using Costume_BaseTableAccessor = TableFile<MsgPackTable::Costume_BaseTableAccessorBase, "costume_base">;
