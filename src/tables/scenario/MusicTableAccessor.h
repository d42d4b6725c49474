/*
 * Types the columns of the "music" table, from file and cue sheet to title and album.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Music.
class MusicTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The one column here with a Names tag; assetBundleFile and cueSheetName are plain text.
    Text getFileName{this, "fileName", Names::MusicFile};
    Float getVolume{this, "volume"};
    Text getAssetBundleFile{this, "assetBundleFile"};
    Text getCueSheetName{this, "cueSheetName"};
    Text getTitleName{this, "titleName"};
    Text getAlbumName{this, "albumName"};
    Bool getIsPause{this, "isPause"};
};

}

using MusicTableAccessor = TableFile<MsgPackTable::MusicTableAccessorBase, "music">;
