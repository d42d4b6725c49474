/*
 * Places a node by two others. The table is read once, at setup, and the node is then placed anew
 * in each update from wherever its references are.
 */
#include "battle/cameras/DynamicNode.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "tables/avatar/Avatar_Dynamic_NodeTableAccessor.h"

COMPONENT(BattleDynamicNode::DynamicNode)

namespace BattleDynamicNode {

void DynamicNode::setup(const std::string& nodeName, const GetNode& getNode) {
    const auto table = Singleton<Avatar_Dynamic_NodeTableAccessor>::Instance();
    if (!table->containsKey(nodeName)) return;
    posRefNode_ = getNode(table->getPosRefNode(nodeName));
    posOffset_ = {table->getPosXOffset(nodeName), table->getPosYOffset(nodeName), table->getPosZOffset(nodeName)};
    rotRefNode_ = getNode(table->getRotRefNode(nodeName));
    rotOffset_ = engine::Quaternion::euler(table->getRotXOffset(nodeName), table->getRotYOffset(nodeName),
                                           table->getRotZOffset(nodeName));
    // Placed at once, so its place can be read before the first update.
    applyNode();
}

void DynamicNode::applyNode() {
    // The position offset is turned with its reference, so it stays on the same side of it.
    transform()->setPlace(posRefNode_ ? posRefNode_->position() + posRefNode_->rotation() * posOffset_ : posOffset_,
                          rotRefNode_ ? rotRefNode_->rotation() * rotOffset_ : rotOffset_);
}

}
