/*
 * Describes a row that joins a list of actress ids to a lower limit; its id is a Float, not a
 * Text.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Actresses who work well together.
class Arbeit_ComboTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getName{this, "name"};
    Text getFlavorText{this, "flavorText"};
    Ids getActressIds{this, "actressIds"};
    SByte getHandLowerLimit{this, "handLowerLimit"};
};

}
