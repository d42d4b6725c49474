/*
 * Uses the pulse of the base class as a displacement instead of an alpha, with the curve giving
 * the share of size_ to move.
 */
#pragma once
#include "engine/Math.h"
#include "ui/lists/PulsingFrame.h"

namespace Sub::UI {

// A frame that swings to and fro along one axis.
class SwingFrame : public PulsingFrame {
public:
    enum class Direction { X, Y };

    void created() override;
    void fields(engine::Fields& f) override;

protected:
    void show(float swing) override;
    float pulse() const override { return curveAt(swingCurve_, swingAnimTimeLen_, delay_); }

private:
    float swingAnimTimeLen_ = 0.5f;
    engine::Curve swingCurve_{{{0, 0}, {0.5f, 1}, {1, 0}}};
    float delay_ = 0; // in periods
    Direction pos_ = Direction::X;
    // Distance at a swing of 1; a negative one moves the opposite way.
    float size_ = 30;
    engine::Vector2 basePos_;
};
ENUM_NAMES(SwingFrame::Direction, {"X", 0}, {"Y", 1})

}
