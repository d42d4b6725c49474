/*
 * Types the columns of the "sound_effect" table, in which a row says which sound to take and how
 * to play it.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Sound effects.
class Sound_EffectTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // A number, unlike the Text ids of many other tables; the text key has a column of its own.
    Float getId{this, "id"};
    Text getKey{this, "key"};
    Text getFileName{this, "fileName"};
    Text getBundleName{this, "bundleName"};
    Float getVolume{this, "volume"};
    Bool getLoop{this, "loop"};
    Float getLowCent{this, "lowCent"};
    Float getHighCent{this, "highCent"};
    Float getStepCent{this, "stepCent"};
    Float getDelaySec{this, "delaySec"};
    Bool getIsLowLatency{this, "isLowLatency"};
};

}

using Sound_EffectTableAccessor = TableFile<MsgPackTable::Sound_EffectTableAccessorBase, "sound_effect">;
