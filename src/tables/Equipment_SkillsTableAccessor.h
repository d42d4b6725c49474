#pragma once
#include "tables/Weapon_SkillsTableAccessor.h"

using Equipment_SkillsTableAccessor = TableFile<MsgPackTable::Weapon_SkillsTableAccessorBase, "equipment_skills">;
