/*
 * Swaps a dragged party member with the one it is held over. During the drag, moveDragElem looks
 * for the slot whose element covers the middle of the dragged one, asks ExchangeCheckCallback if
 * it is set, and then trades the two elements. The slots keep their rectangles, which serve as the
 * places to move to.
 */
#include "screens/party/DragMove.h"
#include "engine/RectTransform.h"

namespace Pages::Frame::PartyTop {

COMPONENT(DragMoveObject)
COMPONENT(DragMoveManager)

using engine::Vector2;

// Lower left corners, and what lies within them: all members have their pivot there.
static bool contains(const engine::RectTransform& rect, Vector2 point) {
    const Vector2 at = rect.anchoredPosition(), size = rect.sizeDelta();
    // The far edges are left out: of two neighbours 100 wide at 0 and 100, a point at x = 100 lies
    // only in the second.
    return point.x >= at.x && point.x < at.x + size.x && point.y >= at.y && point.y < at.y + size.y;
}

void DragMoveManager::moveDragElem(Common::UI::DragMove::ElemBase* elem, Vector2) {
    const Vector2 middle = elem->Target()->anchoredPosition() + elem->Target()->sizeDelta() / 2;
    Slot *dragged = nullptr, *target = nullptr;
    for (Slot& slot : slotList_) {
        if (slot.elem.get() == elem)
            dragged = &slot;
        else if (contains(*slot.elem->Target(), middle))
            target = &slot;
    }
    if (!dragged || !target) return;
    if (ExchangeCheckCallback &&
        !ExchangeCheckCallback(dynamic_cast<DragMoveObject*>(elem), dynamic_cast<DragMoveObject*>(target->elem.get())))
        return;
    target->elem->setupMovePosition({dragged->rect.x, dragged->rect.y});
    elem->setupMovePosition({target->rect.x, target->rect.y}); // once it is let go
    std::swap(dragged->elem, target->elem);
}

}
