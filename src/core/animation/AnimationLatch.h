#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

// Holds its object's rotation against animations, as it was when this was switched on.
class AnimationLatch : public engine::Component {
public:
    void enabled() override;
    void eachLateUpdate() override;

private:
    engine::Quaternion latchRotation_;
};
