#pragma once
#include "base/Hash.h"
#include <string>
#include <vector>

// What a mission of the card asks for, in words. Its category has the sentence, and says what each value stands for.
namespace Pages::Frame::HomeTop::BingoWin {

std::string createMsg(base::Hash category, const std::vector<std::string>& values);

}
