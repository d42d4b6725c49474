/*
 * Types the columns of "attack_attribute", where a row has a name and a whole number as array
 * index beside its id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Attributes of attacks.
class Attack_AttributeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Int getArrayIndex{this, "arrayIndex"};
};

}

using Attack_AttributeTableAccessor = TableFile<MsgPackTable::Attack_AttributeTableAccessorBase, "attack_attribute">;
