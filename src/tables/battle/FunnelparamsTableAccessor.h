/*
 * Lays out the funnelParams table. Opening, chasing, shooting and leaving share one scheme: a
 * Float column for the type and a Floats column for the values that go with it. A change to that
 * scheme therefore touches four pairs of columns.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Funnels: how they follow, aim and return.
class FunnelparamsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getTime{this, "time"};
    Float getCount{this, "count"};
    Text getShotId{this, "shotId", Names::Shot};
    Float getOpenType{this, "openType"};
    Floats getOpenValues{this, "openValues"};
    Float getChaseType{this, "chaseType"};
    Floats getChaseValues{this, "chaseValues"};
    Float getShootType{this, "shootType"};
    Floats getShootValues{this, "shootValues"};
    Float getExitType{this, "exitType"};
    Floats getExitValues{this, "exitValues"};
    // Signed, like the entries of commandList, so it can hold negative numbers, which the Byte
    // columns for decoys can't.
    SByte getSkipShotPhase{this, "skipShotPhase"};
    Float getShotInterval{this, "shotInterval"};
    Byte getDecoyType{this, "decoyType"};
    Byte getDecoyHpType{this, "decoyHpType"};
    Float getDecoyValue{this, "decoyValue"};
    Text getOpenEffectId{this, "openEffectId", Names::Bundle};
    Text getExitEffectId{this, "exitEffectId", Names::Bundle};
    // Plain text without a kind of name, unlike the two effect ids above, which are tied to
    // Bundle.
    Text getExitSeId{this, "exitSeId"};
    SBytes getCommandList{this, "commandList"};
    Floats getOffsets{this, "offsets"};
    Texts getNodes{this, "nodes"};
    Bool getKeepWorldUp{this, "keepWorldUp"};
};

}

using FunnelparamsTableAccessor = TableFile<MsgPackTable::FunnelparamsTableAccessorBase, "funnelParams">;
