/*
 * Declares the columns of the home_private_proparty table. Prefabs and nodes are lists, with a
 * second pair for birthdays; choosing between the pairs is left to the caller.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Properties of actresses at home.
class Home_Private_PropartyTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getPrefabName{this, "prefabName"};
    Texts getNodeId{this, "nodeId"};
    Texts getBirthdayPrefabName{this, "birthdayPrefabName"};
    Texts getBirthdayNodeId{this, "birthdayNodeId"};
};

}

using Home_Private_PropartyTableAccessor =
    TableFile<MsgPackTable::Home_Private_PropartyTableAccessorBase, "home_private_proparty">;
