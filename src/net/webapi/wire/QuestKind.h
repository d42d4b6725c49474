#pragma once
#include <cstdint>

namespace WebApi {

// The kinds of quests, by the numbers that calls, answers and battles have for them.
enum QuestKind : int32_t {
    SingleQuest = 110,
    SingleEvent = 120,
    SingleTutorial = 130,
    FrontierQuest = 140,
    FrontierEvent = 150,
    FrontierStory = 160,
    MultiEvent = 220,
    MultiQuest = 230
};

}
