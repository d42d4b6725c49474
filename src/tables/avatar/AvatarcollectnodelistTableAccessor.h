#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Nodes of the character model that others look for.
class AvatarcollectnodelistTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Bool getCollectFlag{this, "collectFlag"};
};

}

using AvatarcollectnodelistTableAccessor =
    TableFile<MsgPackTable::AvatarcollectnodelistTableAccessorBase, "avatarCollectNodeList">;
