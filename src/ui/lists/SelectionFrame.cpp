/*
 * Writes the alpha it gets to a canvas group, an image or both, and supplies the pulse and the
 * alpha to fade out from.
 */
#include "ui/lists/SelectionFrame.h"
#include "core/Diagnostics.h"
#include "ui/UIImageEx.h"

namespace Sub::UI {

COMPONENT(SelectionFrame)

void SelectionFrame::fields(engine::Fields& f) {
    f("targetCG_", targetCG_);
    f("targetImg_", targetImg_);
    f("alphaAnimTimeLen_", alphaAnimTimeLen_);
    f("alphaCurve_", alphaCurve_);
}

void SelectionFrame::created() {
    if (!targetCG_ && !targetImg_) Diagnostics::Error::warn("");
    PulsingFrame::created();
}

void SelectionFrame::show(float alpha) {
    if (targetCG_) targetCG_->setAlpha(alpha);
    // Replaces the whole colour, so a tint set on the image turns white.
    if (targetImg_) targetImg_->setColour({1, 1, 1, alpha});
}

float SelectionFrame::pulse() const { return curveAt(alphaCurve_, alphaAnimTimeLen_, 0); }

float SelectionFrame::fadeOutSource() const {
    // With both targets the image decides; with neither it is 1.
    if (targetImg_) return targetImg_->colour().a;
    return targetCG_ ? targetCG_->alpha() : 1;
}

}
