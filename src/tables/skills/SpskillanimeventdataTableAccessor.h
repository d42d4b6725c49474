/*
 * Types the columns of "spskillAnimeventdata", so that one row can start several sounds, voices
 * and pieces of music but names one effect.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What the animation of a special attack starts.
class SpskillanimeventdataTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Texts getSe{this, "se", Names::Sound};
    // Has no Names tag, unlike se and music on either side of it.
    Texts getVoice{this, "voice"};
    Texts getMusic{this, "music", Names::Music};
    Text getEffectId{this, "effectId", Names::Bundle};
    Text getNode{this, "node"};
    // Comes as a list of Floats whose length the layout doesn't fix.
    Floats getOffset{this, "offset"};
};

}

using SpskillanimeventdataTableAccessor =
    TableFile<MsgPackTable::SpskillanimeventdataTableAccessorBase, "spskillAnimeventdata">;
