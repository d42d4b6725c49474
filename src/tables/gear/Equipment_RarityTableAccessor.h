#pragma once
#include "tables/gear/RarityTableAccessorBase.h"

using Equipment_RarityTableAccessor = RarityTable<"equipment_rarity">;
