/*
 * Applies one detail on a timer. update() adds the frame's time to a counter, turns it into a
 * number of due runs and applies the detail that often until the given count is used up.
 */
#include "battle/skills/SkillRegularIntervalExecutor.h"
#include "core/time/AppTime.h"
#include <algorithm>

namespace UnitCtrl::Skill {

void SkillRegularIntervalExecutor::setup(std::unique_ptr<SkillDetail> detail, int execCount, float interval) {
    detail_ = std::move(detail);
    totalExecNum_ = execCount;
    interval_ = interval > 0 ? interval : 1;
    reset();
}

void SkillRegularIntervalExecutor::reset() {
    // A full counter makes the first update() run the detail without waiting.
    counter_ = interval_;
    execCounter_ = totalExecNum_;
}

int SkillRegularIntervalExecutor::calcCountTimeInterval() {
    if (totalExecNum_ != -1 && execCounter_ < 1) return 0;
    if (counter_ < interval_) counter_ += Common::AppTime::DeltaTime();
    int count = 0;
    // A long frame gives several runs: at an interval of 1, a counter of 2.5 gives two and leaves
    // 0.5.
    for (; counter_ >= interval_; ++count) counter_ = std::max(0.f, counter_ - interval_);
    return count;
}

void SkillRegularIntervalExecutor::executeDitail(UnitBase* unit, int execNum) {
    if (!detail_ || (totalExecNum_ != -1 && execCounter_ <= 0)) return;
    for (int i = 0; i < execNum; ++i) {
        if (isApplyEnable_) {
            detail_->apply(unit);
            detail_->resetExecuteParam();
        }
        if (execCounter_ > 0) --execCounter_;
    }
}

}
