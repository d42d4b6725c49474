#pragma once
#include "tables/Universal_FadeTableAccessor.h"

using Universal_TipsTableAccessor = TableFile<MsgPackTable::Universal_FadeTableAccessorBase, "universal_tips">;
