/*
 * A box whose setters store the new value and then call reshape(), as does an animator once it has
 * written the fields, so the shape follows both.
 */
#pragma once
#include "engine/Collider.h"

namespace engine {

class BoxCollider final : public Collider {
public:
    Vector3 centre() const { return centre_; }
    Vector3 size() const { return size_; }
    void setCentre(Vector3 centre) { centre_ = centre, reshape(); }
    void setSize(Vector3 size) { size_ = size, reshape(); }

    void fields(Fields& f) override;
    void animationApplied() override { reshape(); }

protected:
    ContactShape shape() const override;

private:
    Vector3 centre_, size_ = Vector3::one();
};

}
