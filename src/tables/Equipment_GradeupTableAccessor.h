#pragma once
#include "tables/GradeupTableAccessorBase.h"

using Equipment_GradeupTableAccessor = GradeupTable<"equipment_gradeup">;
