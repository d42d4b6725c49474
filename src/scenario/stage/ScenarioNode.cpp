/*
 * Links nodes into a chain and takes the objects for place, turn, scale and shake from its root,
 * so scripts may address any link and move the same objects. The walks to either end assume that
 * the chain has no loop.
 */
#include "scenario/stage/ScenarioNode.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"

namespace PageCommon {

COMPONENT(NodeAccessor)
COMPONENT(ScenarioNode)

void NodeAccessor::fields(engine::Fields& f) {
    f("parent_", parent_);
    f("child_", child_);
}

const NodeAccessor& NodeAccessor::Root() const {
    const NodeAccessor* at = this;
    while (at->parent_) at = at->parent_;
    return *at;
}

const NodeAccessor& NodeAccessor::Leaf() const {
    const NodeAccessor* at = this;
    while (at->child_) at = at->child_;
    return *at;
}

void ScenarioNode::fields(engine::Fields& f) {
    NodeAccessor::fields(f);
    f("position_", position_);
    f("rotate_", rotate_);
    f("scale_", scale_);
    f("shake_", shake_);
    f("camera", camera_);
    f("type_", type_);
}

const ScenarioNode& ScenarioNode::root() const {
    auto* root = dynamic_cast<const ScenarioNode*>(&Root());
    // A root of another class has no such objects, so the node falls back on its own.
    return root ? *root : *this;
}

void ScenarioNode::copyParam(const ScenarioNode& node) {
    Position()->transform()->setPosition(node.Position()->transform()->position());
    Rotate()->transform()->setLocalRotation(node.Rotate()->transform()->localRotation());
    Scale()->transform()->setLocalScale(node.Scale()->transform()->localScale());
}

void ScenarioNode::refresh() {
    for (auto* part : {&position_, &rotate_, &scale_, &shake_})
        if (!*part) *part = object();
}

void ScenarioNode::destroyed() {
    // The callback is taken out before it runs, so it can't run twice.
    if (auto callback = std::exchange(onDestroy_, nullptr)) callback(object());
}

}
