/*
 * Exposes the quest_quiz_question table: a sentence with its right and wrong answers, sorted by
 * genre and difficulty.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Questions of the quiz.
class Quest_Quiz_QuestionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getGenreType{this, "genreType"};
    // A single level here; the quiz recipes hold a minimum and a maximum instead.
    UInt getDifficulty{this, "difficulty"};
    Text getSentence{this, "sentence"};
    // Right and wrong answers are separate lists, so a text's list tells whether it is correct.
    Texts getSuccesses{this, "successes"};
    Texts getFailures{this, "failures"};
};

}

using Quest_Quiz_QuestionTableAccessor =
    TableFile<MsgPackTable::Quest_Quiz_QuestionTableAccessorBase, "quest_quiz_question">;
