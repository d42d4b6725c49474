#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace Common::UI {

// Lets its object, and others, go to and fro between two colours, and between two places. All of them in step.
class SmplLoopAnim : public ComponentEx {
public:
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Colour col0_{1, 1, 1, 1}, col1_{1, 1, 1, 1};
    engine::Curve colCurve_;
    float colTLen_ = 3; // seconds of a round
    bool usePos_ = false;
    engine::Vector3 pos0_, pos1_;
    engine::Curve posCurve_;
    float posTLen_ = 3;
    std::vector<engine::Ref<engine::Object>> childs_;
    std::vector<engine::Ref<engine::Object>> bodies_; // itself and those
};

}
