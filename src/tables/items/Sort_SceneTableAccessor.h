#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How lists can be sorted and filtered. One with a `baseId` has what that one has, but for what it sets itself.
class Sort_SceneTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getBaseId{this, "baseId"};
    Ids getSortKind{this, "sortKind"};
    Ids getFilterKind1{this, "filterKind1"};
    Ids getFilterKind2{this, "filterKind2"};
    Ids getFilterKind3{this, "filterKind3"};
    Ids getFilterKind4{this, "filterKind4"};
};

}

using Sort_SceneTableAccessor = TableFile<MsgPackTable::Sort_SceneTableAccessorBase, "sort_scene">;
