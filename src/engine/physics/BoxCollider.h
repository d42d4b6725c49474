#pragma once
#include "engine/physics/Collider.h"

namespace engine {

class BoxCollider final : public Collider {
public:
    Vector3 size() const { return size_; }
    void setSize(Vector3 size) { size_ = size, reshape(); }

    void fields(Fields& f) override;
    void animationApplied() override { reshape(); }

protected:
    ContactShape shape() const override;

private:
    Vector3 centre_, size_ = Vector3::one();
};

}
