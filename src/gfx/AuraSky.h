#pragma once
#include "engine/Component.h"

namespace Common::Fx::AuraSky {

// The glowing sky of some waves. Stand-in: it has no colour yet.
class Root : public engine::Component {
public:
    void reset() {} // to clear
};

}
