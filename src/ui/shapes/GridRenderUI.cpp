/*
 * Draws the grid as overlapping quads, one upright and one level line per step.
 */
#include "ui/shapes/GridRenderUI.h"

namespace Commmon::Grid {

COMPONENT(RenderUI)

void RenderUI::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("gridSize_", gridSize_);
    f("gridCount_", gridCount_);
    f("thickness_", thickness_);
}

void RenderUI::reset(float size, int count, float thickness, engine::Colour colour) {
    reset(size, count);
    thickness_ = thickness;
    setColour(colour);
}

void RenderUI::fillMesh(engine::MeshFill& fill) {
    const float half = gridSize_ * float(gridCount_) / 2, side = thickness_ / 2;
    const auto line = [&](engine::Rect rect) { fill.quad(rect, {}, colour()); };
    // A grid of 10 cells needs 11 lines each way, hence the inclusive end; with a size of 50 they
    // lie from -250 to 250.
    for (int i = 0; i <= gridCount_; ++i) {
        const float at = -half + float(i) * gridSize_;
        line({at - side, -half, thickness_, 2 * half});
        line({-half, at - side, 2 * half, thickness_});
    }
}

}
