#pragma once

namespace UnitCtrl::Skill {

// Hits that would kill her, and leave her one hit point.
struct EndureDeathData {
    int activeateNum = 0, invokeNum = 0; // granted by active skills, and spent
    float invincibleTime = 0;            // after each
    bool isInvoke_ = false;              // one is to be counted: it saves her from all hits of its frame

    void clear() { activeateNum = 0, invincibleTime = 0; } // what she has spent stays spent
    void allClear() { *this = {}; }
    bool IsEnableInvoke() const { return invokeNum < activeateNum; }
    void invoke() { isInvoke_ = true; }
    void update() {
        if (isInvoke_) ++invokeNum;
        isInvoke_ = false;
    }
    void adjustmentCounter() {
        if (invokeNum > activeateNum) invokeNum = activeateNum;
    }
};

}
