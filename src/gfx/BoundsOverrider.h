#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class MeshFilter;
}

namespace Core::Mesh {

// Gives a mesh another size, so that it is drawn although its shader moves it. All who share the mesh get it.
class BoundsOverrider : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Vector3 size_{1, 1, 1};
    engine::Ref<engine::MeshFilter> meshFilter_;
    engine::Ref<engine::Mesh> mesh_;
};

}
