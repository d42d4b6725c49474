#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Sets of animation states that a model gets ready together.
class Avatar_State_Set_ListTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getStates{this, "states"};
};

}

using Avatar_State_Set_ListTableAccessor =
    TableFile<MsgPackTable::Avatar_State_Set_ListTableAccessorBase, "avatar_state_set_list">;
