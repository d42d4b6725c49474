#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Mesh.h"

namespace Sub::Mesh {

// A frame whose texture runs along each of its sides.
class RectFrameMesh : public ComponentEx {
public:
    void setup(engine::Vector2 size, float lineWidth, float uvAspectRate);

private:
    engine::Ref<engine::Mesh> mesh_;
};

}
