#pragma once
#include "core/ComponentEx.h"

namespace Common::Avatar {

// Beside an animator: tells it which of the nodes below are the bones of a human body.
class HumanoidSkeleton : public ComponentEx {
public:
    void loaded() override;
};

}
