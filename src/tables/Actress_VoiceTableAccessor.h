/*
 * Describes four pairs of text columns, a bundle with its ACB file: one pair without a prefix and
 * one each for battle, strengthen and home. A voice number and identifier follow, and the alias
 * ties the layout to "actress_voice".
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Where the voices of an actress lie.
class Actress_VoiceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getAssetBundle{this, "assetBundle"};
    Text getAcbFile{this, "acbFile"};
    Text getBattleAssetBundle{this, "battleAssetBundle"};
    Text getBattleAcbFile{this, "battleAcbFile"};
    Text getStrengthenAssetBundle{this, "strengthenAssetBundle"};
    Text getStrengthenAcbFile{this, "strengthenAcbFile"};
    Text getHomeAssetBundle{this, "homeAssetBundle"};
    Text getHomeAcbFile{this, "homeAcbFile"};
    Int getVoiceNumber{this, "voiceNumber"};
    Text getVoiceIdentifier{this, "voiceIdentifier"};
};

}

using Actress_VoiceTableAccessor = TableFile<MsgPackTable::Actress_VoiceTableAccessorBase, "actress_voice">;
