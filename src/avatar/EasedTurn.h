#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Common::Avatar {

// Beside a node that an animator turns at once, as that of her jets does whenever she moves otherwise: it gets there
// within a moment.
class EasedTurn : public ComponentEx {
public:
    void eachLateUpdate() override;
    void disabled() override { isShown_ = false; }
    void fields(engine::Fields& f) override;

private:
    float halfLife_ = 0.05f; // seconds
    engine::Quaternion shown_, wanted_;
    bool isShown_ = false;
};

}
