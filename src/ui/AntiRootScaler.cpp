/*
 * Sets the object's own scale to the inverse of the canvas scale, at each update again.
 */
#include "ui/AntiRootScaler.h"
#include "engine/widgets/Canvas.h"

namespace Common::UI {

COMPONENT(AntiRootScaler)

void AntiRootScaler::init() {
    // Climbs to the root without stopping at the first canvas, so the last one found is the
    // outermost.
    for (const engine::Object* each = object(); each; each = each->parent())
        if (each->get<engine::Canvas>()) canvasTrans_ = each->transform();
}

void AntiRootScaler::calc() {
    if (!canvasTrans_) return;
    const engine::Vector3 scale = canvasTrans_->localScale();
    // A canvas scale of 0.5 gives 2 here, and 0.5 * 2 is 1.
    transform()->setLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
}

}
