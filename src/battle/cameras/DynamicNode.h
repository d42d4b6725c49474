#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>

namespace BattleDynamicNode {

// One node that follows others: one gives its place, one its rotation.
class DynamicNode : public ComponentEx {
public:
    using GetNode = std::function<engine::Transform*(const std::string&)>;

    void setup(const std::string& nodeName, const GetNode& getNode);

    void eachUpdate() override { applyNode(); }

private:
    void applyNode();

    engine::Ref<engine::Transform> posRefNode_, rotRefNode_;
    engine::Vector3 posOffset_;
    engine::Quaternion rotOffset_;
};

}
