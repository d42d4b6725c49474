/*
 * Lays out the playerShotExtension table, with columns for the combo, charge, reload and energy of
 * a shot.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What some shots of player weapons do beyond their events.
class PlayershotextensionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Byte getUsage{this, "usage"};
    Byte getComboType{this, "comboType"};
    // A list, as is chargeJustRange, whereas justRange of a shot event is a single number.
    Floats getRhythmComboRange{this, "rhythmComboRange"};
    Float getChargeReset{this, "chargeReset"};
    Floats getChargeJustRange{this, "chargeJustRange"};
    Byte getReloadType{this, "reloadType"};
    Float getEnergyMax{this, "energyMax"};
    // Recovery times are a list, but the delay is one number.
    Floats getRecoverSec{this, "recoverSec"};
    Float getRecoverDelay{this, "recoverDelay"};
};

}

using PlayershotextensionTableAccessor =
    TableFile<MsgPackTable::PlayershotextensionTableAccessorBase, "playerShotExtension">;
