/*
 * Lifts its object along half a sine wave above the starting position, over and over.
 */
#include "app/RetryPop.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include <cmath>
#include <numbers>

COMPONENT(RetryPop)

void RetryPop::started() { startPos_ = transform()->localPosition(); }

void RetryPop::eachUpdate() {
    dt_ += engine::Time::unscaledDelta(); // the battle may stand meanwhile
    if (dt_ >= loopTime) dt_ -= 1;
    // The height is 0 at dt_ 0, the full 16 at 0.5, and 0 again at 1, so the loop closes without a
    // jump.
    const float up = std::sin(dt_ * std::numbers::pi_v<float>) * hight;
    transform()->setLocalPosition(startPos_ + engine::Vector3{0, up, 0});
}
