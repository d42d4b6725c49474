#pragma once
#include <string>

namespace BattleUI::CutIn {

struct UIMessage {
    static void playMessage(const std::string&) {}
};

}
