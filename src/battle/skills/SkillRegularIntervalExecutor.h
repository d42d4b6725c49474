#pragma once
#include "battle/skills/SkillDetail.h"

namespace UnitCtrl::Skill {

// Applies a detail again and again: first at once, then once for each interval that has passed.
class SkillRegularIntervalExecutor {
public:
    // A count of -1 has no end. An interval of 0 or less is a second.
    void setup(std::unique_ptr<SkillDetail> detail, int execCount, float interval);
    void reset();
    void setEnableApply(bool enable) { isApplyEnable_ = enable; } // off: the count goes on
    void update(UnitBase* unit) { executeDitail(unit, calcCountTimeInterval()); }
    int calcCountTimeInterval();
    void executeDitail(UnitBase* unit, int execNum);

private:
    float interval_ = 1, counter_ = 0;
    int totalExecNum_ = 0, execCounter_ = 0;
    std::unique_ptr<SkillDetail> detail_;
    bool isApplyEnable_ = true;
};

}
