#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {

// Joins the colliders at and below its object to one body. Nothing is simulated: what is set here is kept, and the
// object moves only where it is put.
class RigidBody final : public Component {
public:
    static constexpr bool Scripted = false;

    Vector3 velocity, angularVelocity;
    bool useGravity = true, isKinematic = false;
    int constraints = 0; // 126 freezes all

    void created() override;
    void destroyed() override;
    void fields(Fields& f) override;

    static uint32_t changes(); // another number whenever a body has come or gone
};

}
