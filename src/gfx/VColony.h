#pragma once
#include "engine/Component.h"

namespace Common::Fx::VColony {

// The sphere inside of a great core. Stand-in: nothing is drawn yet.
class Root : public engine::Component {
public:
    void setZScale(float) {}
};

}
