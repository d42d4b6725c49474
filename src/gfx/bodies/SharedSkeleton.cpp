/*
 * Numbers the nodes of an object tree by name and translates the bone weights of parts from each
 * part's own bone order into those numbers. The constructor gives the numbers, take() files bind
 * poses under them, and placesOf() makes the table that renumbered() applies.
 */
#include "gfx/bodies/SharedSkeleton.h"
#include "engine/Object.h"
#include "engine/Transform.h"

namespace Core::Mesh {

SharedSkeleton::SharedSkeleton(const engine::Object& root) {
    root.visit(true, [&](engine::Object& node) {
        if (!places.emplace(node.name(), int(nodes.size())).second)
            throw std::runtime_error("two nodes of " + root.name() + " are called " + node.name());
        nodes.emplace_back(node.transform());
        return false;
    });
    // One bind pose for each node, so that nodes, places and bindPoses share one numbering; take()
    // writes only the places that a part names.
    bindPoses.resize(nodes.size());
}

void SharedSkeleton::take(const RelocatedSkinMeshObj& part) {
    const std::vector<std::string>& names = part.BoneNames();
    for (size_t i = 0; i < names.size() && i < part.BindPoses().size(); ++i) {
        const auto place = places.find(names[i]);
        if (place == places.end()) throw std::runtime_error(part.name() + ": the skeleton has no " + names[i]);
        bindPoses[size_t(place->second)] = part.BindPoses()[i];
    }
}

std::vector<int> SharedSkeleton::placesOf(const RelocatedSkinMeshObj& part) const {
    std::vector<int> found;
    for (const std::string& name : part.BoneNames()) {
        const auto place = places.find(name);
        found.push_back(place == places.end() ? -1 : place->second);
    }
    return found;
}

SharedSkeleton::Weights SharedSkeleton::renumbered(Weights weights, const std::vector<int>& places) {
    for (engine::BoneWeight& weight : weights)
        for (int& bone : weight.bones) {
            if (size_t(bone) >= places.size() || places[size_t(bone)] < 0) break;
            // With places {5, 2}, a weight on the part's bone 1 becomes one on node 2.
            bone = places[size_t(bone)];
        }
    return weights;
}

}
