#pragma once

namespace BattleUI::CutIn {

struct UIPremonition {
    static inline bool isPlaying_g = false;
    static void playPremonition() {}
};

}
