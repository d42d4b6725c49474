#pragma once
#include "core/ComponentEx.h"
#include "engine/Object.h"

namespace engine {
class Camera;
}

namespace PageCommon {

// A link of a chain of nodes.
class NodeAccessor : public ComponentEx {
public:
    NodeAccessor* Parent() const { return parent_; }
    NodeAccessor* Child() const { return child_; }
    bool IsRoot() const { return !parent_; }
    bool IsLeaf() const { return !child_; }
    const NodeAccessor& Root() const;
    const NodeAccessor& Leaf() const;

    void fields(engine::Fields& f) override;

private:
    engine::Ref<NodeAccessor> parent_, child_;
};

// A node that scripts place, turn, scale and shake, each through an object of its own. In a chain the root's objects do
// it for all.
class ScenarioNode : public NodeAccessor {
public:
    enum class NodeType { Other, Cam, BgCam };

    engine::Object* Position() const { return root().position_; }
    engine::Object* Rotate() const { return root().rotate_; }
    engine::Object* Scale() const { return root().scale_; }
    engine::Object* Shake() const { return root().shake_; }
    NodeType Type() const { return type_; }
    const std::vector<engine::Ref<engine::Camera>>& CameraList() const { return camera_; }

    void copyParam(const ScenarioNode& node);
    void refresh(); // what is missing becomes the node's own object
    void setDestroyCallback(std::function<void(engine::Object*)> callback) { onDestroy_ = std::move(callback); }

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    const ScenarioNode& root() const;

    engine::Ref<engine::Object> position_, rotate_, scale_, shake_;
    std::vector<engine::Ref<engine::Camera>> camera_;
    NodeType type_ = NodeType::Other;
    std::function<void(engine::Object*)> onDestroy_;
};
ENUM_NAMES(ScenarioNode::NodeType, {"Other", 0}, {"Cam", 1}, {"BgCam", 2})

}
