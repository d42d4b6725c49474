#pragma once
#include "tables/RarityTableAccessorBase.h"

using Weapon_RarityTableAccessor = RarityTable<"weapon_rarity">;
