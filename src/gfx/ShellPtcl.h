#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace Common::Fx::ShellPtcl {

// The cartridges that weapons throw out. Stand-in: nothing is drawn yet.
class Root : public engine::Component {
public:
    void shot(int /*kindID*/, engine::Vector3 /*position*/, engine::Vector3 /*velocity*/, float /*omega*/) {}
};

}
