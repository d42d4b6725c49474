/*
 * Binds the "skill_active_dcategory" table, whose rows give a name for the id of a category.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Names of the categories of active skills.
class Skill_Active_DcategoryTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
};

}

using Skill_Active_DcategoryTableAccessor =
    TableFile<MsgPackTable::Skill_Active_DcategoryTableAccessorBase, "skill_active_dcategory">;
