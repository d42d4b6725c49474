#pragma once
#include "engine/Transform.h"
#include <functional>

namespace Core {

// Visits a node and all below it. `func` may change the children of the node that it is given.
class TransformHelper {
public:
    using Func = std::function<void(engine::Transform&)>;
    static void iterateHierarchyDF(engine::Transform* node, const Func& func); // parents before their children
    static void iterateHierarchyBF(engine::Transform* node, const Func& func); // level by level
};

}
