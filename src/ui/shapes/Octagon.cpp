/*
 * Turns a rectangle with cut corners, filled in part, into eight vertices and six triangles. The
 * anchor becomes a pivot, which decides the directions that shrink and the edges that stay; then
 * the corners are fitted to what is left.
 */
#include "ui/shapes/Octagon.h"
#include "core/Diagnostics.h"
#include <cmath>

namespace Common::UI::Unit {

COMPONENT(Octagon)

using engine::Rect, engine::Vector2, engine::lerp;

void Octagon::fields(engine::Fields& f) {
    Shape::fields(f);
    f("cornerSize_", cornerSize_);
    f("fillRate_", fillRate_);
    f("fillAnchor_", fillAnchor_);
}

static Vector2 pivotOf(int anchor) {
    if (anchor < 0 || anchor > 8) {
        Diagnostics::Error::warn("invalid anchor type:" + std::to_string(anchor));
        return {0, 0};
    }
    // Anchors count by rows from the top while y grows upwards: 0 gives (0, 1), 5 gives (1, 0.5).
    return {float(anchor % 3) / 2, 1 - float(anchor / 3) / 2};
}

void Octagon::fillMesh(engine::MeshFill& fill) {
    const Rect whole = pixelAdjustedRect();
    const Vector2 pivot = pivotOf(FillAnchor());
    const float c = cornerSize_;
    // A pivot in the middle of an axis keeps its full length, so the centre anchor ignores the
    // fill rate.
    const float width = whole.width * lerp(1, fillRate_, std::abs(2 * pivot.x - 1));
    const float height = whole.height * lerp(1, fillRate_, std::abs(2 * pivot.y - 1));
    Vector2 low{whole.x + pivot.x * (whole.width - width), whole.y + pivot.y * (whole.height - height)};
    Vector2 high = low + Vector2{width, height};
    // What is thinner than a corner follows its slope, on the sides that aren't cut.
    if (c > width) {
        low.y += (c - width) * std::min(2 - 2 * pivot.y, 1.f);
        high.y -= (c - width) * std::min(2 * pivot.y, 1.f);
    }
    if (c > height) {
        low.x += (c - height) * std::min(2 - 2 * pivot.x, 1.f);
        high.x -= (c - height) * std::min(2 * pivot.x, 1.f);
    }
    const Vector2 size{std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y)};
    high = low + size;

    // A corner is smaller by as much as its sides were moved inwards.
    const auto corner = [&](float x, float y) {
        // Anchored at the left and half filled from a width of 100, the left corners keep their
        // size of 4, while the right ones come to 4 - 50 and so to 0.
        return std::max(0.f, std::min({c, size.x, size.y, c - (whole.width - size.x) * lerp(pivot.x, 1 - pivot.x, x),
                                       c - (whole.height - size.y) * lerp(pivot.y, 1 - pivot.y, y)}));
    };
    const float lb = corner(0, 0), rb = corner(1, 0), lt = corner(0, 1), rt = corner(1, 1);
    for (Vector2 at : {Vector2{low.x + lb, low.y},
                       {high.x - rb, low.y},
                       {low.x, low.y + lb},
                       {high.x, low.y + rb},
                       {low.x, high.y - lt},
                       {high.x, high.y - rt},
                       {low.x + lt, high.y},
                       {high.x - rt, high.y}}) {
        const Vector2 uv{size.x > 0 ? (at.x - low.x) / size.x : 0, size.y > 0 ? (at.y - low.y) / size.y : 0};
        fill.add(at, colour(), uv);
    }
    // Vertices come in pairs from bottom to top. Assigning the list needs a mesh that holds these
    // eight alone.
    fill.indices = {0, 2, 1, 2, 3, 1, 2, 4, 3, 4, 5, 3, 4, 6, 5, 6, 7, 5};
}

}
