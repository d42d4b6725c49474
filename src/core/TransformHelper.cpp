/*
 * Walks a hierarchy by recursion or with two lists that swap roles at each level. Nodes are held
 * by `Ref` and tested again after `func`, which may have destroyed them.
 */
#include "core/TransformHelper.h"

namespace Core {

using engine::Ref;
using engine::Transform;

void TransformHelper::iterateHierarchyDF(Transform* node, const Func& func) {
    if (!node) return;
    Ref<Transform> visited(node);
    func(*node);
    if (!visited) return;
    // Copied after `func` has run, so children it added are visited, and later changes to the list
    // don't disturb the loop.
    std::vector<Ref<Transform>> children(node->children().begin(), node->children().end());
    for (auto& child : children) iterateHierarchyDF(child, func);
}

void TransformHelper::iterateHierarchyBF(Transform* node, const Func& func) {
    std::vector<Ref<Transform>> level, next;
    if (node) level.emplace_back(node);
    for (; !level.empty(); std::swap(level, next), next.clear()) {
        for (auto& visited : level) {
            if (visited) func(*visited);
            if (visited) next.insert(next.end(), visited->children().begin(), visited->children().end());
        }
    }
}

}
