#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace Sandbox {

// Marks the box of its object with lines: as large as its scale, around its middle.
class LeafGizmo : public ComponentEx {
public:
    engine::Colour color{1, 1, 1, 1}; // as it is when the component starts

    void started() override;
    void fields(engine::Fields& f) override;
};

}
