/*
 * Typed columns of `battleNavigatorCombination`, where a row has four numbered parts, each with a
 * play type, a delay and a list of voices.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Lines of the navigator that are put together from parts.
class BattlenavigatorcombinationTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The parts are separate columns, not a list, so code that goes through them has to name all
    // four, and a fifth would need three new members.
    SByte getPlayType01{this, "playType01"};
    Float getDelayTime01{this, "delayTime01"};
    Ids getVoiceIds01{this, "voiceIds01", Names::NavigatorVoice};
    SByte getPlayType02{this, "playType02"};
    Float getDelayTime02{this, "delayTime02"};
    Ids getVoiceIds02{this, "voiceIds02", Names::NavigatorVoice};
    SByte getPlayType03{this, "playType03"};
    Float getDelayTime03{this, "delayTime03"};
    Ids getVoiceIds03{this, "voiceIds03", Names::NavigatorVoice};
    SByte getPlayType04{this, "playType04"};
    Float getDelayTime04{this, "delayTime04"};
    Ids getVoiceIds04{this, "voiceIds04", Names::NavigatorVoice};
};

}

using BattlenavigatorcombinationTableAccessor =
    TableFile<MsgPackTable::BattlenavigatorcombinationTableAccessorBase, "battleNavigatorCombination">;
