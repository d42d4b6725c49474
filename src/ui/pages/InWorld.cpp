/*
 * Cancels the scale and placement of the parent, working again only when the parent's version has
 * changed.
 */
#include "ui/pages/InWorld.h"
#include "engine/Transform.h"

namespace Pages {

COMPONENT(InWorld)

void InWorld::place() {
    engine::Transform& own = *transform();
    if (!own.parent() || own.parent()->version() == seen_) return;
    const engine::Vector3 above = own.parent()->scale();
    // Zero has no inverse; seen_ stays as it was, so the next late update tries again.
    if (above.x == 0 || above.y == 0 || above.z == 0) return;
    own.setLocalScale({1 / above.x, 1 / above.y, 1 / above.z});
    own.setPlace({}, {});
    seen_ = own.parent()->version();
}

}
