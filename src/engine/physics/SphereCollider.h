/*
 * A collider in the form of a ball, which calls reshape() when its radius is set or an animation
 * has been applied.
 */
#pragma once
#include "engine/physics/Collider.h"

namespace engine {

class SphereCollider final : public Collider {
public:
    float radius() const { return radius_; }
    void setRadius(float radius) { radius_ = radius, reshape(); }

    void fields(Fields& f) override;
    void animationApplied() override { reshape(); }

protected:
    ContactShape shape() const override;

private:
    Vector3 centre_;
    float radius_ = 0.5f;
};

}
