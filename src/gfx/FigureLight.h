#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace Common::Fx {

// On a stage: how it lights the figures on it. The stage that came last counts; without one it is plain day.
class FigureLight : public engine::Component {
public:
    void enabled() override;
    void disabled() override;
    void fields(engine::Fields& f) override;

private:
    static void apply();

    struct Light {
        engine::Colour lit{1, 1, 1, 1}, shade{1, 1, 1, 1}; // what it makes of both sides
        engine::Colour edge{0.42f, 0.27f, 0.16f, 0};       // falls past them from behind
        engine::Vector3 direction{-0.4f, 0.8f, 0.6f};      // as the camera sees it
    };
    Light light_;
};

}
