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
    Floats getVoiceDelayTimes{this, "voiceDelayTimes"};
    Floats getTimeAfterPlayback{this, "timeAfterPlayback"};
};

}
