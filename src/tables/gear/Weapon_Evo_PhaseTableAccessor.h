/*
 * Declares the columns of the weapon_evo_phase table: a text id and the phase as a Byte. Equipment
 * uses the same column class under another table name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How far an armament has evolved.
class Weapon_Evo_PhaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Byte getPhase{this, "phase"};
};

}

using Weapon_Evo_PhaseTableAccessor = TableFile<MsgPackTable::Weapon_Evo_PhaseTableAccessorBase, "weapon_evo_phase">;
