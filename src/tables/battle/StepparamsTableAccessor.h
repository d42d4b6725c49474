/*
 * Lays out the stepParams table. Stamina columns hold one number each, while those for timing,
 * movement and cancelling hold lists.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Steps by the types of short weapon and leg equipment.
class StepparamsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Separate from useStamina, so the stamina a step demands can differ from what it takes.
    Float getNeedStamina{this, "needStamina"};
    Float getUseStamina{this, "useStamina"};
    Floats getTime{this, "time"};
    Floats getPeakTiming{this, "peakTiming"};
    Floats getInvTime{this, "invTime"};
    Floats getMoveScale{this, "moveScale"};
    Floats getEnableCancelTiming{this, "enableCancelTiming"};
    Floats getCorrectCancelRange{this, "correctCancelRange"};
};

}

using StepparamsTableAccessor = TableFile<MsgPackTable::StepparamsTableAccessorBase, "stepParams">;
