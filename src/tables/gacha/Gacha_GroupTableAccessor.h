/*
 * Lays out the gacha_group table and gives its attachment behaviour an enum type. The base reads
 * the stored byte. The derived class hides that column behind two functions, one for text keys and
 * one for hashes, which cast the byte.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Gachas.
class Gacha_GroupTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getMusic{this, "music", Names::Music};
    Text getWarnGem{this, "warnGem"};
    Text getWarnItem{this, "warnItem"};
    Byte getType{this, "type"};
    Text getVcrPrefab{this, "vcrPrefab", Names::Template};
    Id getCaptionId{this, "captionId", Names::GachaCaption};
    Byte getBulkBehavior{this, "bulkBehavior"};
    Byte getAttachmentBehavior{this, "attachmentBehavior"};
    Text getPrize{this, "prize"};
    Id getPromoTicketId{this, "promoTicketId"};
    Text getStageAsset{this, "stageAsset", Names::Bundle};
    Text getBanner{this, "banner", Names::Bundle};
    Texts getMovieMotList{this, "movieMotList"};
    Bool getShowGemBtn{this, "showGemBtn"};
    Bool getIsForFesta{this, "isForFesta"};
    // An id of kind Names::GachaPack, the link by which gachas can share a menu entry.
    Id getGroupPackId{this, "groupPackId", Names::GachaPack};
};

}

class Gacha_GroupTableAccessor : public TableFile<MsgPackTable::Gacha_GroupTableAccessorBase, "gacha_group"> {
public:
    // The values follow the stored bytes and leave a gap from 2 to 9. A byte of 5 stays 5 after
    // the cast and equals none of the three names.
    enum class AttachmentBehavior : uint8_t { Never = 0, WhenDup = 1, Always = 10 }; // others bring no attachment

    AttachmentBehavior getAttachmentBehavior(std::string_view key) const {
        // Layout:: reaches the hidden base column; without it the function would call itself.
        return static_cast<AttachmentBehavior>(Layout::getAttachmentBehavior(key));
    }
    AttachmentBehavior getAttachmentBehavior(base::Hash id) const {
        return static_cast<AttachmentBehavior>(Layout::getAttachmentBehavior(id));
    }
};
