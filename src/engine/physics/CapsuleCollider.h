#pragma once
#include "engine/physics/Collider.h"

namespace engine {

class CapsuleCollider final : public Collider {
public:
    Vector3 centre() const { return centre_; }
    float radius() const { return radius_; }
    float height() const { return height_; } // with both caps
    int axis() const { return axis_; }       // 0 x, 1 y, 2 z
    void setCentre(Vector3 centre) { centre_ = centre, reshape(); }
    void setRadius(float radius) { radius_ = radius, reshape(); }
    void setHeight(float height) { height_ = height, reshape(); }
    void setAxis(int axis) { axis_ = axis, reshape(); }

    void fields(Fields& f) override;
    void animationApplied() override { reshape(); }

protected:
    ContactShape shape() const override;

private:
    Vector3 centre_;
    float radius_ = 0.5f, height_ = 1;
    int axis_ = 1;
};

}
