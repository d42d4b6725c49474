#pragma once
#include "engine/widgets/ScrollRect.h"

namespace UI {

// A scrolling view with bars that doesn't bounce while all of it can be seen.
class UIScrollRectEx : public engine::ScrollRect {
public:
    bool HScrollingNeeded() const { return isWiderThanView(); }
    bool VScrollingNeeded() const { return isHigherThanView(); }
    MovementType movementType() const override; // of this frame, and not always what was set
};

}
