#pragma once
#include "engine/Component.h"

class LiveCameraCtrl : public engine::Component {
public:
    engine::Component* Flare() const { return nullptr; }
};
