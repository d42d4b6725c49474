#pragma once
#include "tables/gear/RarityTableAccessorBase.h"

using Weapon_RarityTableAccessor = RarityTable<"weapon_rarity">;
