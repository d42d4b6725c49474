#pragma once
#include "tables/RarityTableAccessorBase.h"

using Equipment_RarityTableAccessor = RarityTable<"equipment_rarity">;
