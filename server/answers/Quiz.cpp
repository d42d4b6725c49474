#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include <random>

namespace server {

using base::Value;

namespace {

// {"game_id", "questions", "day", "gold"}: what is being asked since when, and what each right answer brings.
constexpr const char* Block = "quiz";
constexpr const char* PaidDay = "quiz_day"; // the last one whose first round was paid
constexpr int64_t GoldOfFirstRound = 200, GoldOfOthers = 20;

// A story with a quiz has begun, and this is it.
void mustPlay(const Call& call) {
    if (!Value::alike(call.block("scenario_game"), call.request["game_id"])) throw Refusal{Session};
}

// Questions of the recipe's kind and difficulty, another choice each time.
Value start(Call& call) {
    mustPlay(call);
    const Value* recipe = Tables::row("quest_quiz_recipe", call.request["quest_quiz_recipe_id"].asText());
    if (!recipe) throw Refusal{Session};
    const auto number = [&](const char* column) { return Tables::number(*recipe, column); };
    std::vector<Value> ids;
    for (auto [id, question] : Tables::rows("quest_quiz_question").asMap()) {
        const int64_t difficulty = Tables::number(question, "difficulty");
        if (Tables::number(question, "genreType") == number("genreType") && difficulty >= number("difficultyMin") &&
            difficulty <= number("difficultyMax"))
            ids.emplace_back(id.string());
    }
    std::shuffle(ids.begin(), ids.end(), std::mt19937(std::random_device()()));
    ids.resize(std::min(ids.size(), size_t(number("questionsCount"))));
    const Value paid = call.block(PaidDay);
    const int64_t paidDay = paid.isNull() ? 0 : paid.asInt64(), day = Clock::todayAfter(paidDay);
    const int64_t gold = paidDay == day ? GoldOfOthers : GoldOfFirstRound;
    call.setBlock(
        Block,
        Value::map(
            {{"game_id", call.request["game_id"]}, {"questions", int64_t(ids.size())}, {"day", day}, {"gold", gold}}));
    return Value::map({{"gold_per_question", gold},
                       {"life", number("life")},
                       {"questions_count", int64_t(ids.size())},
                       {"quest_quiz_question_ids", ids}});
}

// Once for each start, and never for more answers than there were questions.
Value end(Call& call) {
    mustPlay(call);
    const Value quiz = call.block(Block);
    if (quiz.isNull() || !Value::alike(quiz["game_id"], call.request["game_id"])) return Value::map();
    call.setBlock(Block, Value());
    const int64_t right =
        std::clamp<int64_t>(call.request["correct_answers_count"].asInt64(), 0, quiz["questions"].asInt64());
    if (right == 0) return Value::map();
    Goods(call).give({"gold", right * Tables::number(quiz, "gold", GoldOfOthers)});
    call.setBlock(PaidDay, Tables::number(quiz, "day", Clock::today()));
    return Value::map();
}

const Endpoints endpoints{{"api/v2/questquiz/start_quiz", start}, {"api/v2/questquiz/end_quiz", end}};

}
}
