/*
 * Maps the hash of an object's name to the object. The two field lists fill the map in setupCore,
 * which has to run before started; until then additions are silently dropped.
 */
#include "scenario/stage/NodeManager.h"
#include "core/Diagnostics.h"

namespace PageCommon {

void NodeManager::fields(engine::Fields& f) {
    f("node_", node_);
    f("additionals_", additionals_);
}

void NodeManager::setupCore() {
    // The flag goes up before the loops because addNode ignores every call while it is down.
    if (std::exchange(isSetuped_, true)) return;
    for (const Node& node : node_) addNode(node.get());
    // Copies what the other manager's map holds at this moment; one not yet set up adds nothing.
    for (const auto& manager : additionals_) addNode(manager.get());
}

engine::Object* NodeManager::find(base::Hash id) const {
    auto found = nodeMap_.find(id);
    return found == nodeMap_.end() ? nullptr : found->second.get();
}

void NodeManager::addNode(engine::Object* node) {
    if (node && isSetuped_) nodeMap_.try_emplace(base::hashName(node->name()), node);
}

void NodeManager::addNode(const NodeManager* manager) {
    if (!manager || !isSetuped_) return;
    for (auto& [id, node] : manager->nodeMap_) nodeMap_.insert_or_assign(id, node);
}

void NodeManager::remNode(const engine::Object* node) {
    if (node) nodeMap_.erase(base::hashName(node->name()));
}

void NodeManager::remNode(const NodeManager* manager) {
    if (!manager) return;
    for (auto& [id, node] : Map(manager->nodeMap_)) nodeMap_.erase(id); // it may be this one
}

void NodeManager::started() {
    if (!isSetuped_) Diagnostics::Error::stop("The nodes of \"" + object()->name() + "\" were never set up.");
}

}
