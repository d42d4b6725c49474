#pragma once
#include <initializer_list>
#include <string_view>

// How far the player is in the first steps, as the buttons of home ask for it.
namespace Pages::Frame::HomeTop::Menu {

bool isFree();                                                // they are over
bool isAtStep(std::initializer_list<std::string_view> steps); // one of these, without "main_"
inline bool isFreeOrAt(std::initializer_list<std::string_view> steps) { return isFree() || isAtStep(steps); }
bool hasLearned(std::string_view flag);

}
