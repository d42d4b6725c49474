#pragma once
#include "engine/drawing/Mesh.h"
#include "engine/physics/Collider.h"

namespace engine {

// Found by rays only.
class MeshCollider final : public Collider {
public:
    void setMesh(Mesh* mesh) { mesh_ = mesh, reshape(); }

    void fields(Fields& f) override;

protected:
    ContactShape shape() const override;

private:
    Ref<Mesh> mesh_;
    mutable std::shared_ptr<const std::vector<Vector3>> triangles_;
    mutable uint32_t version_ = 0; // of the mesh that they are from
};

}
