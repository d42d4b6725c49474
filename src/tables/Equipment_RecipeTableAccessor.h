#pragma once
#include "tables/Weapon_RecipeTableAccessor.h"

using Equipment_RecipeTableAccessor = TableFile<MsgPackTable::Weapon_RecipeTableAccessorBase, "equipment_recipe">;
