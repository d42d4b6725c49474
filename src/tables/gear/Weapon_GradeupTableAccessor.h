#pragma once
#include "tables/gear/GradeupTableAccessorBase.h"

using Weapon_GradeupTableAccessor = GradeupTable<"weapon_gradeup">;
