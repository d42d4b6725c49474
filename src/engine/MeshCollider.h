/*
 * Holds shared, read-only triangle corners and calls reshape when setTriangles replaces them;
 * other changes need a new list.
 */
#pragma once
#include "engine/Collider.h"

namespace engine {

// Found by rays only.
class MeshCollider final : public Collider {
public:
    void setTriangles(std::shared_ptr<const std::vector<Vector3>> corners) {
        triangles_ = std::move(corners), reshape();
    }

protected:
    ContactShape shape() const override;

private:
    std::shared_ptr<const std::vector<Vector3>> triangles_;
};

}
