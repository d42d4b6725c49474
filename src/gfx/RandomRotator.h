#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Common::Fx {

// Turns its object anew whenever it is enabled: its axis somewhere into a cone, and the object around the axis.
class RandomRotator : public ComponentEx {
public:
    void created() override;
    void enabled() override;
    void fields(engine::Fields& f) override;

private:
    engine::Quaternion srcDir_; // the cone lies around its z axis
    float cornAgl_ = 30, rollAgl_ = 30;
    bool playOnece_ = false;
    bool memory1stRot_ = true; // every turn begins from the first rotation, else from the present one
    engine::Quaternion srcRot_;
};

}
