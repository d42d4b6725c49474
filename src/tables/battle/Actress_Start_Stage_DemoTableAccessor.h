/*
 * Reads the opening demos of `actress_start_stage_demo` and tells whether an actress has a row
 * there.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Actresses that begin a stage with a demo of their own.
class Actress_Start_Stage_DemoTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getCutFile{this, "cutFile"};
    Text getAnimStateName{this, "animStateName"};
    Text getCamStateName{this, "camStateName"};
    Text getBgmName{this, "bgmName"};
    Texts getVoiceIds{this, "voiceIds"};
    // A list of its own beside voiceIds; nothing here makes their lengths agree.
    Floats getVoiceDelayTimes{this, "voiceDelayTimes"};
    Floats getTimeAfterPlayback{this, "timeAfterPlayback"};
};

}

class Actress_Start_Stage_DemoTableAccessor
    : public TableFile<MsgPackTable::Actress_Start_Stage_DemoTableAccessorBase, "actress_start_stage_demo"> {
public:
    bool isSpecialDemo(base::Hash actressHash) const { return placeOf(actressHash) >= 0; }
    // Compares the stored key with the text as well, so another id that happens to have the same
    // hash doesn't count. The overload above has only the hash to go by.
    bool isSpecialDemo(std::string_view actressId) const {
        const std::string* key = keyOf(base::hashName(actressId));
        return key && *key == actressId;
    }
};
