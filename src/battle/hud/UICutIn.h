#pragma once

namespace BattleUI::CutIn {

struct UICutIn {
    static void playCutIn() {}
};

}
