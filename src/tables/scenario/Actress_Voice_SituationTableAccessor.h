/*
 * Makes the columns of "actress_voice_situation" readable by the key of a row.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What actresses say in battle, and how likely.
class Actress_Voice_SituationTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getSituationType{this, "situationType"};
    Int getPriority{this, "priority"};
    // Can hold a fraction, unlike the whole number in priority.
    Float getPlayRatio{this, "playRatio"};
    // A list, so one situation can offer several voices.
    Texts getVoiceIds{this, "voiceIds"};
};

}

using Actress_Voice_SituationTableAccessor =
    TableFile<MsgPackTable::Actress_Voice_SituationTableAccessorBase, "actress_voice_situation">;
