#pragma once
#include "tables/GradeupTableAccessorBase.h"

using Chara_GradeupTableAccessor = GradeupTable<"chara_gradeup">;
