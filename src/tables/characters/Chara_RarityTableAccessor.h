#pragma once
#include "tables/gear/RarityTableAccessorBase.h"

using Chara_RarityTableAccessor = RarityTable<"chara_rarity">;
