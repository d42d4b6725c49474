#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"

namespace Fx {

// Turns its object to every camera that draws it.
class CPUBillboard : public ComponentEx, public engine::WillBeDrawn {
public:
    void willBeDrawn(engine::Camera& camera) override;
};

}
