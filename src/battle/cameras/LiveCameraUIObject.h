#pragma once
#include "engine/Component.h"

// Something that a special skill's camera shows in front of the picture.
class LiveCameraUIObject : public engine::Component {
public:
    void setup(engine::Transform*) {}
};
