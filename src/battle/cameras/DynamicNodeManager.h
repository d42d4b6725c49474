#pragma once
#include "core/ComponentEx.h"
#include <map>

class UnitBase;

namespace BattleDynamicNode {

class DynamicNode;

// Gives characters nodes that their models don't have: each follows one with an offset, as `avatar_dynamic_node` tells.
class DynamicNodeManager : public ComponentEx {
public:
    engine::Transform* getNode(UnitBase* unit, const std::string& nodeName); // null: there is no such one

    void started() override;

private:
    std::map<std::string, std::map<std::string, engine::Ref<DynamicNode>>> nodeMap_; // by unit
};

}
