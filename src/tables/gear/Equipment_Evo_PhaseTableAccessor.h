#pragma once
#include "tables/gear/Weapon_Evo_PhaseTableAccessor.h"

using Equipment_Evo_PhaseTableAccessor =
    TableFile<MsgPackTable::Weapon_Evo_PhaseTableAccessorBase, "equipment_evo_phase">;
