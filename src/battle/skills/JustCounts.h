#pragma once

namespace UnitCtrl::Skill {

// Follows a number and remembers which thresholds it has crossed. Skill triggers set them.
class JustCounts {
public:
    void update(float, bool /*notMainUpdate*/) {}
    void onRetryReset() {}
    void onDestroy() {}
};

}
