#pragma once
#include "tables/RarityTableAccessorBase.h"

using Chara_RarityTableAccessor = RarityTable<"chara_rarity">;
