/*
 * Exposes the stage_reward_perfect_add_bonus table: a loop number and a reward message for each
 * id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a chain of perfect clears adds.
class Stage_Reward_Perfect_Add_BonusTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Int getId{this, "id"};
    // Unsigned, while the id above is signed; mind this when comparing the two.
    UInt getLoop{this, "loop"};
    Text getReward_msg{this, "reward_msg"};
};

}

using Stage_Reward_Perfect_Add_BonusTableAccessor =
    TableFile<MsgPackTable::Stage_Reward_Perfect_Add_BonusTableAccessorBase, "stage_reward_perfect_add_bonus">;
