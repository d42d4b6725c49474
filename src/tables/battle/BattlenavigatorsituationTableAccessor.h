/*
 * Typed columns of `battleNavigatorSituation`, which tie a situation to its priorities, its timing
 * and what can be said.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// When the navigator speaks.
class BattlenavigatorsituationTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getSituationType{this, "situationType"};
    Int getFirstPriority{this, "firstPriority"};
    Byte getCategory{this, "category"};
    Int getSecondPriority{this, "secondPriority"};
    Float getIgnoreTime{this, "ignoreTime"};
    Float getPlayRatio{this, "playRatio"};
    // Single voices and combinations are two lists with different Names kinds, so an id from one
    // must not be looked up as the other.
    Ids getVoiceIds{this, "voiceIds", Names::NavigatorVoice};
    Ids getCombinations{this, "combinations", Names::NavigatorLines};
    UInts getOverrideTypes{this, "overrideTypes"};
};

}

using BattlenavigatorsituationTableAccessor =
    TableFile<MsgPackTable::BattlenavigatorsituationTableAccessorBase, "battleNavigatorSituation">;
