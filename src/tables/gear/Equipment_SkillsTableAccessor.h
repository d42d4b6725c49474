#pragma once
#include "tables/gear/Weapon_SkillsTableAccessor.h"

using Equipment_SkillsTableAccessor = TableFile<MsgPackTable::Weapon_SkillsTableAccessorBase, "equipment_skills">;
