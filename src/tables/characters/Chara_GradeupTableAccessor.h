#pragma once
#include "tables/gear/GradeupTableAccessorBase.h"

using Chara_GradeupTableAccessor = GradeupTable<"chara_gradeup">;
