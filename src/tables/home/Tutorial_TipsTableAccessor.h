/*
 * Gives typed access to the rows of tutorial_tips, where texName is a list, so one row can carry
 * several pictures, and tutorialFlagId is a single id.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Pages that explain a feature.
class Tutorial_TipsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getTexName{this, "texName", Names::Bundle};
    Id getTutorialFlagId{this, "tutorialFlagId", Names::TutorialFlag};
};

}

using Tutorial_TipsTableAccessor = TableFile<MsgPackTable::Tutorial_TipsTableAccessorBase, "tutorial_tips">;
