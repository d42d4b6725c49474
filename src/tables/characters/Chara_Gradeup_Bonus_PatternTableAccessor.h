#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What each grade-up of a character adds. Every pattern has its own file.
class Chara_Gradeup_Bonus_PatternTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Short getGradeupCount{this, "gradeupCount"};
    Short getCostCapacityBonus{this, "costCapacityBonus"};
    Short getSpPointMaxBonusPercent{this, "spPointMaxBonusPercent"};
    Short getSpStockBonusPercent{this, "spStockBonusPercent"};
};

}

using Chara_Gradeup_Bonus_PatternTableAccessor = MsgPackTable::Chara_Gradeup_Bonus_PatternTableAccessorBase;
