#pragma once

namespace BattleUI::CutIn {

struct UIGetShell {
    static void play() {}
};

}
