#pragma once
#include "tables/gear/Weapon_RecipeTableAccessor.h"

using Equipment_RecipeTableAccessor = TableFile<MsgPackTable::Weapon_RecipeTableAccessorBase, "equipment_recipe">;
