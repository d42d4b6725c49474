#pragma once
#include "battle/BattleStartSetting.h"

namespace BattleUI {

struct UIPerfect {
    static void forcePlay(const BattleStartSetting::PerfectInfo&) {}
};

}
