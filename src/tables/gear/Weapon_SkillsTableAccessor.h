#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Passive skills of armaments and the level that opens them.
class Weapon_SkillsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Texts getCatalogIds{this, "catalogIds", Names::Skill};
};

}

using Weapon_SkillsTableAccessor = TableFile<MsgPackTable::Weapon_SkillsTableAccessorBase, "weapon_skills">;
