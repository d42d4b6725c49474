#pragma once
#include "tables/home/Universal_FadeTableAccessor.h"

using Universal_TipsTableAccessor = TableFile<MsgPackTable::Universal_FadeTableAccessorBase, "universal_tips">;
