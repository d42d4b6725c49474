#pragma once
#include "battle/hud/TargetArrowZone.h"
#include "engine/Object.h"

class TargetBase;

namespace BattleUI {

// At the picture's edges, towards the nearest enemies out of sight: one locks them from there.
class UITargetArrows {
public:
    using Zone = TargetArrowZone;

    void updateTarget();
    bool onClick(Zone zone); // whether somebody was there
    bool isActive() const { return left_ || right_; }

private:
    engine::Ref<TargetBase> left_, right_;
};

}
