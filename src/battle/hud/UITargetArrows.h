#pragma once
#include "battle/hud/TargetArrowZone.h"

namespace BattleUI {

struct UITargetArrows {
    using Zone = TargetArrowZone;
};

}
