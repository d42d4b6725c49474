/*
 * Turns the swing value into an offset from the position the frame had when created.
 */
#include "ui/lists/SwingFrame.h"
#include "engine/Transform.h"

namespace Sub::UI {

COMPONENT(SwingFrame)

void SwingFrame::fields(engine::Fields& f) {
    f("swingAnimTimeLen_", swingAnimTimeLen_);
    f("swingCurve_", swingCurve_);
    f("delay_", delay_);
    f("pos_", pos_);
    f("size_", size_);
}

void SwingFrame::created() {
    basePos_ = transform()->localPosition().xy();
    // Keeps a zero or negative period from reaching curveAt.
    swingAnimTimeLen_ = std::max(swingAnimTimeLen_, 0.01f);
    PulsingFrame::created();
}

void SwingFrame::show(float swing) {
    const engine::Vector2 way = pos_ == Direction::X ? engine::Vector2(1, 0) : engine::Vector2(0, 1);
    // Starts from basePos_ each time, so offsets don't add up: size 30 and swing 0.5 give 15.
    transform()->setLocalPosition({basePos_ + way * (size_ * swing), transform()->localPosition().z});
}

}
