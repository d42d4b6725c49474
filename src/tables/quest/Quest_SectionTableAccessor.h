/*
 * Defines one column layout for quest sections and binds it to four tables: story, update, and the
 * two update_ev tables. A column added here is therefore expected in all of them. The plain alias
 * leaves the table name to its user.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Sections of a chapter.
class Quest_SectionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Fractions are possible, so a section can be placed between two others.
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getNormal{this, "normal"};
    Text getHard{this, "hard"};
    Text getScenario{this, "scenario"};
    Float getNextOpen{this, "nextOpen"};
    // Marked as script names, as is afterScriptId; the scenario column above is plain text without
    // such a mark.
    Text getBeforeScriptId{this, "beforeScriptId", Names::Script};
    Text getAfterScriptId{this, "afterScriptId", Names::Script};
    Id getTips{this, "tips", Names::Tips};
    // partId and chapterId are hashes, while a chapter's own id is text. Hash the chapter's id to
    // find the sections that belong to it.
    Id getPartId{this, "partId"};
    Id getChapterId{this, "chapterId"};
    Text getBanner{this, "banner", Names::Bundle};
    Text getTitleStr{this, "titleStr"};
};

}

using Quest_SectionTableAccessor = MsgPackTable::Quest_SectionTableAccessorBase;
using Story_Quest_SectionTableAccessor = TableFile<MsgPackTable::Quest_SectionTableAccessorBase, "story_quest_section">;
using Update_Quest_SectionTableAccessor =
    TableFile<MsgPackTable::Quest_SectionTableAccessorBase, "update_quest_section">;
using Update_Ev_Sgl_Quest_SectionTableAccessor =
    TableFile<MsgPackTable::Quest_SectionTableAccessorBase, "update_ev_sgl_quest_section">;
using Update_Ev_Mlt_Quest_SectionTableAccessor =
    TableFile<MsgPackTable::Quest_SectionTableAccessorBase, "update_ev_mlt_quest_section">;
