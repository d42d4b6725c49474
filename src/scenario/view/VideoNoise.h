#pragma once
#include "core/ComponentEx.h"

namespace Scenario::VideoNoise {

// On what flickers like a bad picture, as long as that is wanted.
class Handler : public ComponentEx {
public:
    bool visible = false;
    void fields(engine::Fields& f) override { f("visible", visible); }
};

}
