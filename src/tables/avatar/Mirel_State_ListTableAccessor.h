/*
 * Typed columns of the `mirel_state_list` table, with each state's category, number, type and loop
 * flag.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Animation states of the character body.
class Mirel_State_ListTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getCategoryId{this, "categoryId"};
    Text getCategoryName{this, "categoryName"};
    // A number read as Float, unlike id and categoryId, which are text.
    Float getStateId{this, "stateId"};
    Bool getLoopFlag{this, "loopFlag"};
    Text getStateType{this, "stateType"};
};

}

using Mirel_State_ListTableAccessor = TableFile<MsgPackTable::Mirel_State_ListTableAccessorBase, "mirel_state_list">;
