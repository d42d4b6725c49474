/*
 * Declares the columns of the tutorial_hitokoe table. A row can lead on to another row of its kind
 * through nextId, so hints can form a chain; following it and ending it is the caller's work.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Hints that a character gives.
class Tutorial_HitokoeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getMessage{this, "message"};
    Text getIcon{this, "icon", Names::Bundle};
    Id getTutoFlagId{this, "tutoFlagId", Names::TutorialFlag};
    Text getScenarioId{this, "scenarioId", Names::Script};
    Text getScenarioLabel{this, "scenarioLabel"};
    Id getNextId{this, "nextId", Names::Hitokoe};
};

}

using Tutorial_HitokoeTableAccessor = TableFile<MsgPackTable::Tutorial_HitokoeTableAccessorBase, "tutorial_hitokoe">;
