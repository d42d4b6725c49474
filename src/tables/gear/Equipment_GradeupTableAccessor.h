#pragma once
#include "tables/gear/GradeupTableAccessorBase.h"

using Equipment_GradeupTableAccessor = GradeupTable<"equipment_gradeup">;
