// Bodies for what is still to come in this room, so that others can call it.
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"

COMPONENT(UnitBadStatusCtrl)
COMPONENT(UnitSkillCtrl)
