// Quizzes that would be over at once, or ask nothing.
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"

namespace packer {

using base::Value;

namespace {

constexpr const char *recipes = "quest_quiz_recipe", *questions = "quest_quiz_question";

// As the server draws them (server/answers/Quiz.cpp).
bool draws(const Value& recipe, const Value& question) {
    // Both ends belong to the range: a recipe from 2 to 4 draws the difficulties 2, 3 and 4.
    const int64_t difficulty = wholeOf(question, "difficulty");
    return wholeOf(question, "genreType") == wholeOf(recipe, "genreType") &&
           difficulty >= wholeOf(recipe, "difficultyMin") && difficulty <= wholeOf(recipe, "difficultyMax");
}

void checkWords(const KnownRows& rows, const std::string& id, const Value& question, const std::string& sheet) {
    // A question holds no words itself, only names of rows in a table of messages. That table is
    // the recipe's, so a question that two recipes draw is looked up in the sheet of each.
    const auto need = [&](const char* column, const std::string& text) {
        if (!rows.has({sheet}, text)) rows.refuse(questions, id, column, rows.missing({sheet}, text));
    };
    need("sentence", textOf(question, "sentence"));
    for (const char* column : {"successes", "failures"}) {
        // Right and wrong answers are both needed. For an empty list the loop below has nothing to
        // do, so this is its one refusal.
        if (listOf(question, column).empty()) rows.refuse(questions, id, column, "needs an answer");
        for (const Value& answer : listOf(question, column)) need(column, std::string(answer.asText()));
    }
}

}

void checkQuizzes(const KnownRows& rows) {
    for (auto [key, recipe] : rows.rowsOf(recipes).asMap()) {
        const std::string id = key.string(), sheet = textOf(recipe, "msgSheetId");
        const bool isDrawn = !textOf(recipe, "sectionId").empty(); // else a script names its questions
        for (const char* column : {"life", "timelimitSeconds"})
            if (wholeOf(recipe, column) < 1) rows.refuse(recipes, id, column, "is missing: it would be over at once");
        if (wholeOf(recipe, "AnswerNumber") < 2)
            rows.refuse(recipes, id, "AnswerNumber", "is how many answers one chooses from: 2 to 4");
        // Without its name the sheet is taken to be the wrong one. The recipe is left after this
        // single refusal, or each word of its questions could be told as missing, too.
        if (!rows.has({sheet}, "QUIZ_MSG_GENRE")) {
            rows.refuse(recipes, id, "msgSheetId",
                        "no table \"" + sheet + "\" in System_Message/ has a \"QUIZ_MSG_GENRE\", the quiz's name");
            continue;
        }
        if (!isDrawn) continue;
        // Counts as it checks, so a question with missing words still counts as drawn and isn't
        // told a second time as one too few.
        int64_t drawn = 0;
        for (auto [question, row] : rows.rowsOf(questions).asMap())
            if (draws(recipe, row)) {
                checkWords(rows, question.string(), row, sheet);
                ++drawn;
            }
        // A wish for 10 questions with 7 that fit is refused, and exactly 10 will do. A number
        // below 1 gets a text of its own, as no count could be too small for it.
        if (const int64_t wanted = wholeOf(recipe, "questionsCount"); wanted < 1)
            rows.refuse(recipes, id, "questionsCount", "is missing: it would be over at once");
        else if (drawn < wanted)
            rows.refuse(recipes, id, "questionsCount",
                        "only " + std::to_string(drawn) + " questions have its \"genreType\" and difficulty");
    }
}

}
