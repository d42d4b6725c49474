/*
 * Ties the getters to arbeit_aptitude, which holds a name and a whole number of task points for a
 * talent.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Talents that side jobs want.
class Arbeit_AptitudeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getTaskPoint{this, "taskPoint"};
    Text getName{this, "name"};
};

}

using Arbeit_AptitudeTableAccessor = TableFile<MsgPackTable::Arbeit_AptitudeTableAccessorBase, "arbeit_aptitude">;
