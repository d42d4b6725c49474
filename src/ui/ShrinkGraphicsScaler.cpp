/*
 * Scales an object down when its size goes past a limit, and back to 1 when it fits again. It
 * looks anew when the target's vertices are marked, on enabling and after an animation.
 */
#include "ui/ShrinkGraphicsScaler.h"
#include "engine/widgets/Graphic.h"

namespace Common::UI {

COMPONENT(ShrinkGraphicsScaler)

void ShrinkGraphicsScaler::fields(engine::Fields& f) {
    f("useMaxWidth_", useMaxWidth_);
    f("maxWidth_", maxWidth_);
    f("useMaxHeight_", useMaxHeight_);
    f("maxHeight_", maxHeight_);
    f("tgt_", tgt_, 0);
}

void ShrinkGraphicsScaler::enabled() {
    if (!tgt_) tgt_ = get<engine::Graphic>();
    if (tgt_) refreshUniAct_ = tgt_->onVerticesMarked([this] { refresh(); });
    refresh(); // what the template says was marked before
}
// Dropping the subscription ends the calls into this object.
void ShrinkGraphicsScaler::disabled() { refreshUniAct_ = {}; }

// A length of 200 with a limit of 100 gives 0.5, and 80 gives 1. Width and height are judged
// apart, so the content may be distorted.
static float shrunk(bool use, float most, float length) { return use && length > most ? most / length : 1; }

void ShrinkGraphicsScaler::refresh() {
    const engine::Vector2 size = rectTransform()->sizeDelta();
    transform()->setLocalScale({shrunk(useMaxWidth_, maxWidth_, size.x), shrunk(useMaxHeight_, maxHeight_, size.y), 1});
}

}
