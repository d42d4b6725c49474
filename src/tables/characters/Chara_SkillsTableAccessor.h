#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Passive skills of characters and the level that opens them.
class Chara_SkillsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getCatalogIds{this, "catalogIds", Names::Skill};
};

}

using Chara_SkillsTableAccessor = TableFile<MsgPackTable::Chara_SkillsTableAccessorBase, "chara_skills">;
