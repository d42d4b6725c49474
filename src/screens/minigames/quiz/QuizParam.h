#pragma once
#include "scenario/ScenarioPlayerBase.h"

namespace Scenario::MiniGame::Quiz {

// What a scene with a quiz is played with.
struct QuizParam : OptionParam {
    QuizParam(std::string gameId, std::string recipeId) : gameId(std::move(gameId)), recipeId(std::move(recipeId)) {}
    std::string gameId, recipeId; // by which the server knows the play; a row of quest_quiz_recipe
};

}
