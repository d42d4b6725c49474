/*
 * Gives typed access to the arbeit_task table, whose rows pair two score columns with three reward
 * ids.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Side jobs.
class Arbeit_TaskTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getIcon{this, "icon", Names::Bundle};
    SByte getAssignCount{this, "assignCount"};
    // Ids columns yield hashes, not text; the extra argument marks them as aptitude names.
    Ids getAptitudes{this, "aptitudes", Names::Aptitude};
    // Nothing here compares a score with these two columns or picks a reward; that is left to the
    // caller.
    Long getRequiredScoreForSuccess{this, "requiredScoreForSuccess"};
    Long getRequiredScoreForGreatSuccess{this, "requiredScoreForGreatSuccess"};
    Id getFailureRewardId{this, "failureRewardId"};
    Id getSuccessRewardId{this, "successRewardId"};
    Id getGreatSuccessRewardId{this, "greatSuccessRewardId"};
};

}

using Arbeit_TaskTableAccessor = TableFile<MsgPackTable::Arbeit_TaskTableAccessorBase, "arbeit_task">;
