/*
 * Defines one column layout for chapters and binds it to two tables, story_quest_chapter and
 * update_quest_chapter. The plain alias is bound to no table, so its user has to name one when
 * constructing it.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Chapters of quests.
class Quest_ChapterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    Text getName{this, "name"};
    Text getListBanner{this, "listBanner", Names::Bundle};
    Text getTopBanner{this, "topBanner", Names::Bundle};
    Text getBgm{this, "bgm", Names::Music};
    // A hash, while this row's own id is text; hash a text id before comparing the two.
    Id getPartId{this, "partId"};
    Id getTutoTipsId{this, "tutoTipsId", Names::TutorialTips};
    Bool getShowShopBtn{this, "showShopBtn"};
};

}

using Quest_ChapterTableAccessor = MsgPackTable::Quest_ChapterTableAccessorBase;
using Story_Quest_ChapterTableAccessor = TableFile<MsgPackTable::Quest_ChapterTableAccessorBase, "story_quest_chapter">;
using Update_Quest_ChapterTableAccessor =
    TableFile<MsgPackTable::Quest_ChapterTableAccessorBase, "update_quest_chapter">;
