/*
 * Looks up the unit on its own object once, when created.
 */
#include "battle/units/UnitParamDrawer.h"
#include "battle/units/UnitBase.h"

COMPONENT(UnitParamDrawer)

void UnitParamDrawer::created() { target_ = get<UnitBase>(); }
