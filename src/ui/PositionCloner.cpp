/*
 * Once per late update, takes over the position of a source object and the size that it has after
 * scaling.
 */
#include "ui/PositionCloner.h"
#include "ui/input/RectTransTransformer.h"

namespace Common::UI {

COMPONENT(PositionCloner)

void PositionCloner::fields(engine::Fields& f) {
    f("targetSrc_", targetSrc_);
    f("copyPosition_", copyPosition_);
    f("copyRect_", copyRect_);
}

// Has to run again whenever the source changes, or the size still follows the old one.
void PositionCloner::refreshTgtRtt() { targetRtt_ = targetSrc_ ? targetSrc_->asRect() : nullptr; }

void PositionCloner::eachLateUpdate() {
    if (!targetSrc_) return;
    if (engine::RectTransform* own = rectTransform(); copyRect_ && own && targetRtt_) {
        // A source 100 wide at scale 2 makes an own width of 50 at scale 4.
        const engine::Vector2 scale = targetSrc_->localScale().xy(), ownScale = own->localScale().xy();
        ::UI::RectTransTransformer::setRectSize(
            *own, {targetRtt_->size().x * scale.x / ownScale.x, targetRtt_->size().y * scale.y / ownScale.y});
    }
    if (copyPosition_) transform()->setPosition(targetSrc_->position());
}

}
