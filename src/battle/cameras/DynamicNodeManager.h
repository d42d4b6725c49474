#pragma once
#include "engine/Component.h"

class UnitBase;

namespace BattleDynamicNode {

// Gives characters nodes that their models don't have. Stand-in: nobody makes it yet, and it has none.
class DynamicNodeManager : public engine::Component {
public:
    engine::Transform* getNode(UnitBase*, const std::string&) { return nullptr; }
};

}
