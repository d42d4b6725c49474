/*
 * Gives the "actress_voice" table its typed columns: four pairs of asset bundle and ACB file, then
 * a number and an identifier.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Where the voices of an actress lie.
class Actress_VoiceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The pair without a prefix; those for battle, strengthening and home repeat its form, and all
    // eight columns carry the same Names tag.
    Text getAssetBundle{this, "assetBundle", Names::Voices};
    Text getAcbFile{this, "acbFile", Names::Voices};
    Text getBattleAssetBundle{this, "battleAssetBundle", Names::Voices};
    Text getBattleAcbFile{this, "battleAcbFile", Names::Voices};
    Text getStrengthenAssetBundle{this, "strengthenAssetBundle", Names::Voices};
    Text getStrengthenAcbFile{this, "strengthenAcbFile", Names::Voices};
    Text getHomeAssetBundle{this, "homeAssetBundle", Names::Voices};
    Text getHomeAcbFile{this, "homeAcbFile", Names::Voices};
    // A whole number, while the identifier next to it is text.
    Int getVoiceNumber{this, "voiceNumber"};
    Text getVoiceIdentifier{this, "voiceIdentifier"};
};

}

using Actress_VoiceTableAccessor = TableFile<MsgPackTable::Actress_VoiceTableAccessorBase, "actress_voice">;
