/*
 * Yields the configured movement only when a bar is present and its axis overflows or movement is
 * unrestricted; otherwise Clamped.
 */
#include "ui/lists/UIScrollRectEx.h"

namespace UI {

COMPONENT(UIScrollRectEx)

engine::ScrollRect::MovementType UIScrollRectEx::movementType() const {
    // Qualified, since a plain call would recurse.
    const MovementType own = ScrollRect::movementType();
    const bool isFree = own == MovementType::Unrestricted;
    const bool moves =
        (horizontalBar() && (isFree || HScrollingNeeded())) || (verticalBar() && (isFree || VScrollingNeeded()));
    return moves ? own : MovementType::Clamped;
}

}
