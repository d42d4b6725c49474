/*
 * Exposes the quest_quiz_recipe table: which questions a quiz draws on and the limits it is played
 * under.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Ways to run a quiz.
class Quest_Quiz_RecipeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getQuestType{this, "questType"};
    Id getSectionId{this, "sectionId", Names::QuestSection};
    UInt getGenreType{this, "genreType"};
    // Nothing here checks that the minimum does not exceed the maximum.
    UInt getDifficultyMin{this, "difficultyMin"};
    UInt getDifficultyMax{this, "difficultyMax"};
    UShort getQuestionsCount{this, "questionsCount"};
    UShort getLife{this, "life"};
    // Whole seconds in a UShort, so at most 65535, a little over 18 hours.
    UShort getTimelimitSeconds{this, "timelimitSeconds"};
    Text getMsgSheetId{this, "msgSheetId"};
    Bool getAnswerShuffle{this, "answerShuffle"};
    // The column name starts with a capital, unlike the others; keep the spelling in step with the
    // data.
    Short getAnswerNumber{this, "AnswerNumber"};
};

}

using Quest_Quiz_RecipeTableAccessor = TableFile<MsgPackTable::Quest_Quiz_RecipeTableAccessorBase, "quest_quiz_recipe">;
