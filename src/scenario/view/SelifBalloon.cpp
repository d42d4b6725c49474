/*
 * Switches a balloon's picture and tails on and off, and hides the icons it inherits along with
 * them.
 */
#include "scenario/view/SelifBalloon.h"

namespace Scenario {

COMPONENT(SelifBalloon)

void SelifBalloon::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("name_", name_);
    f("margin_", margin_);
    f("minMargin_", minMargin_);
    f("tail_", tail_);
    NextIcons::fields(f);
}

void SelifBalloon::setup(int tailMask) {
    if (obj_) obj_->setActive(true);
    setTail(tailMask);
}

void SelifBalloon::setTail(int mask) {
    // Mask 5 shows tails 0 and 2. The bound comes first, so entries past MostTails stay off and
    // the shift stays small.
    for (size_t i = 0; i < tail_.size(); i++)
        if (tail_[i]) tail_[i]->setActive(i < MostTails && mask >> i & 1);
}

void SelifBalloon::reset() {
    if (obj_) obj_->setActive(false);
    setTail(0);
    NextIcons::reset();
}

}
