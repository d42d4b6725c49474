/*
 * Carries a display element under the finger through the base's drag code, but holds a drag back
 * until it has gone on for a few events. beginDrag() just stores its event, and drag() replays it
 * to the base once the wait is over. setup() notes the element's parent, so it must run before
 * reset() can give the element back to it.
 */
#include "battle/hud/editor/BuilderDragMove.h"
#include "engine/RectTransform.h"

COMPONENT(BattleUI::Builder::DragMove::Manager)
COMPONENT(BattleUI::Builder::DragMove::Elem)

namespace BattleUI::Builder::DragMove {

using engine::PointerEvent, engine::Vector2;
using Base = Common::UI::DragMove::ElemBase;

void Elem::setup(Common::UI::DragMove::ManagerBase* manager) {
    Base::setup(manager);
    preElemParent_ = Target()->parent();
}

void Elem::reset(engine::Transform* newParent) { Target()->setParent(newParent ? newParent : preElemParent_.get()); }

void Elem::pointerClick(PointerEvent& event) {
    Base::pointerClick(event);
    Target()->setLast();
}

void Elem::beginDrag(PointerEvent& event) {
    begin_ = event;
    crrectFrame_ = CORRECT_FRAME;
}

void Elem::drag(PointerEvent& event) {
    // Four calls return here while the count goes from 4 to 1. The fifth finds 0, hands the stored
    // beginning to the base and then moves the element.
    if (begin_ && crrectFrame_-- > 0) return;
    if (auto begin = std::exchange(begin_, std::nullopt)) Base::beginDrag(*begin);
    Base::drag(event);
}

void Elem::endDrag(PointerEvent& event) {
    begin_.reset();
    Base::endDrag(event);
}

// What is larger than usual may reach over the edge.
Vector2 Elem::usualScale(Vector2 scale) { return {engine::clamp01(scale.x), engine::clamp01(scale.y)}; }

Vector2 Elem::calcInsidePos(Vector2 localPos, Vector2 sizeDelta, Vector2 scale) const {
    return Base::calcInsidePos(localPos, sizeDelta, usualScale(scale));
}

}
