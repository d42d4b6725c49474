#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Weights of a gacha's draw by rank. Every gacha has its own file.
class Gacha3_MachineTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Byte getRank{this, "rank"};
    UInt getRarity2Weight{this, "rarity2Weight"};
    UInt getRarity3Weight{this, "rarity3Weight"};
    UInt getRarity4Weight{this, "rarity4Weight"};
    UInt getPickupWeight{this, "pickupWeight"};
    Bool getIsSpecifyCount{this, "isSpecifyCount"};
};

}

using Gacha3_MachineTableAccessor = MsgPackTable::Gacha3_MachineTableAccessorBase;
