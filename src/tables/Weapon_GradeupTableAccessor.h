#pragma once
#include "tables/GradeupTableAccessorBase.h"

using Weapon_GradeupTableAccessor = GradeupTable<"weapon_gradeup">;
