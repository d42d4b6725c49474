#pragma once
#include <initializer_list>
#include <string_view>

// How far the player is in her lessons, for whoever asks. Steps are called as their rows in tutorial_progress:
// "main_armaChg", "fro_open". `TutorialData` leads from one to the next.
namespace Lessons {

bool isLearning(); // the first steps in the game aren't over
bool isAt(std::string_view step);
bool isAtFrontier(std::string_view step);
bool isUntil(std::string_view step);                            // at it, or before it
bool isFreeOrAt(std::initializer_list<std::string_view> steps); // they are over, or she is at one of these
bool hasLearned(std::string_view flag);                         // a row of tutorial_flag

}
