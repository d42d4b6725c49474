#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include <initializer_list>

namespace engine {
class MeshRenderer;
class Renderer;
}

namespace Common::Fx::SpaceBox {

// One piece of a background: what its last `rebuild` made. A channel that it lacks is empty, the others have an entry
// for each vertex.
class MeshBuilderBase {
public:
    int VertNum() const { return int(vert_.size()); }
    // One part and one material for each builder, in their order.
    static void aplly(engine::Mesh& mesh, engine::Renderer& renderer,
                      std::initializer_list<const MeshBuilderBase*> builders);

protected:
    std::vector<engine::Vector3> vert_, nml_;
    std::vector<engine::Vector4> uv_[4];
    std::vector<int> idx_;
    std::vector<engine::Colour> col_;
    engine::Ref<engine::Material> mat_;
};

// Draws nothing, but lies so far out that the mesh which has it is always in sight.
class MeshBuilderExBounds : public MeshBuilderBase {
public:
    static const std::array<engine::Vector3, 8> Corners; // directions
    static constexpr float Far = 3.4028235e37f;

    MeshBuilderExBounds() { rebuild(); }
    void rebuild();
};

}

namespace Common::Fx {

// A background that builds its mesh itself: once, and again whenever it is told to.
class BuiltBackground : public ComponentEx {
public:
    virtual void rebuild() = 0;
    void created() override { rebuild(); }

protected:
    void show(std::initializer_list<const SpaceBox::MeshBuilderBase*> builders);
    engine::MeshRenderer* renderer() const;

private:
    engine::Ref<engine::Mesh> mesh_;
};

}
