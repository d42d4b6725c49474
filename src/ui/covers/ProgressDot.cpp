/*
 * Switches on the first dots of a row and the others off.
 */
#include "ui/covers/ProgressDot.h"

COMPONENT(Common::ProgressDot)

void Common::ProgressDot::setDotCount(int count) {
    // With three dots, 3 lights all and 4 gives 0.
    activeCount_ = std::max(count, 0) % int(dots_.size() + 1);
    for (size_t i = 0; i < dots_.size(); i++)
        if (dots_[i]) dots_[i]->setActive(int(i) < activeCount_);
}
