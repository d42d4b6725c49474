/*
 * Ties the getters of a tutorial step to the columns of tutorial_progress; next and sectionId are
 * read as ids, while the row's own id is text.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The steps of the tutorials.
class Tutorial_ProgressTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Long getStepIndex{this, "stepIndex"};
    Id getNext{this, "next"};
    Id getSectionId{this, "sectionId"};
};

}

using Tutorial_ProgressTableAccessor = TableFile<MsgPackTable::Tutorial_ProgressTableAccessorBase, "tutorial_progress">;
