/*
 * Builds the mesh of a ring or arc as a strip of columns, each holding one vertex per row from the
 * inner to the outer radius. The constructor settles the rows, then strokes add columns in rising
 * angle and tie each to the one before. Vertex numbers count from 0, so the mesh must be empty
 * when filling starts.
 */
#include "ui/shapes/Circle.h"
#include <cmath>

namespace Common::UI::Unit {

COMPONENT(Circle)

using engine::Rect, engine::Vector2;

void Circle::fields(engine::Fields& f) {
    SpriteShape::fields(f);
    f("rMin_", rMin_);
    f("rMax_", rMax_);
    f("aglMin_", aglMin_);
    f("aglMax_", aglMax_);
    f("edgeUVSpace_", edgeUVSpace_);
    f("keepR_", keepR_);
    f("polyDivCnt_", polyDivCnt_);
}

// A strip of columns, each at one angle and joined to the one before.
class Circle::Populater {
public:
    Populater(const Circle& circle, engine::MeshFill& fill) : circle_(circle), fill_(fill), colour_(circle.colour()) {
        const Rect rect = circle.pixelAdjustedRect();
        centre_ = rect.centre();
        const Vector2 half = rect.size() * 0.5f;
        const float rMin = circle.rMin_, rMax = circle.rMax_, edge = circle.edgeUVSpace_.y;
        Vector2 inner = half * rMin, outer = half * rMax, edges = half * edge;
        if (circle.keepR_) {
            const bool isWide = half.y <= half.x;
            const float across = std::min(half.x, half.y), along = std::max(half.x, half.y);
            // With half sizes 100 and 50 and radii 0.4 and 0.6, the thickness is 10 from the
            // shorter side, and the longer side runs from 45 to 55 about the same middle of 50.
            const float thick = across * (rMax - rMin), middles = (rMin + rMax) * along;
            (isWide ? inner.x : inner.y) = (middles - thick) / 2;
            (isWide ? outer.x : outer.y) = (middles + thick) / 2;
            edges = {across * edge, across * edge};
        }
        // Without room for both edges, two rows stretch the picture over the whole thickness.
        if (2 * edge < rMax - rMin)
            rows_ = {{inner, 0}, {inner + edges, 0.5f}, {outer - edges, 0.5f}, {outer, 1}};
        else
            rows_ = {{inner, 0}, {outer, 1}};
    }

    void stroke(float from, float to, const Rect& uv, bool skipFirst) {
        const float steps = float(circle_.polyDivCnt_), length = to - from;
        // Whole steps inside the stroke get columns of their own, besides the two ends. From 0.01
        // to 0.04 with 20 steps, first is 1 and last 0, so only the ends are drawn.
        const int first = int(std::ceil(steps * from)), last = int(std::floor(steps * to));
        const auto uAt = [&](int step) {
            return length != 0 ? uv.x + uv.width * (float(step) / steps - from) / length : uv.x;
        };
        const float u = uAt(first), du = first != last ? (uAt(last) - u) / float(last - first) : 0;
        if (!skipFirst) column(from, uv.x, uv);
        for (int i = 0; i <= last - first; ++i) column(float(first + i) / steps, u + du * float(i), uv);
        column(to, uv.x + uv.width, uv);
    }

    void close() { join(int(fill_.vertices.size()) - int(rows_.size()), 0); }

private:
    struct Row {
        Vector2 radii;
        float height; // in the picture
    };

    void column(float turn, float u, const Rect& uv) {
        const int now = int(fill_.vertices.size());
        const float angle = Turn * turn, x = std::cos(angle), y = std::sin(angle);
        for (const Row& row : rows_)
            fill_.add({centre_.x + row.radii.x * x, centre_.y + row.radii.y * y}, colour_,
                      {u, uv.y + uv.height * row.height});
        if (now) join(now - int(rows_.size()), now);
    }
    void join(int a, int b) {
        for (int j = 0; j + 1 < int(rows_.size()); ++j, ++a, ++b) {
            fill_.triangle(a, b, a + 1);
            fill_.triangle(a + 1, b, b + 1);
        }
    }

    const Circle& circle_;
    engine::MeshFill& fill_;
    engine::Colour32 colour_;
    Vector2 centre_;
    std::vector<Row> rows_;
};

void Circle::fillMesh(engine::MeshFill& fill) {
    // The strokes divide by this count, so 0 can't be drawn.
    if (polyDivCnt_ <= 0) return;
    const Rect uv = spriteUV();
    const float middle = uv.x + uv.width / 2;
    const Rect line{middle, uv.y, 0, uv.height};
    Populater populater(*this, fill);
    if (aglMax_ - aglMin_ >= 1) {
        populater.stroke(0, 1, line, false);
        return populater.close();
    }
    const float end = edgeUVSpace_.x;
    // Each end takes half of the picture's width, and the arc between them repeats its middle
    // column. A stroke that follows another skips its first column, which would double the last
    // one.
    populater.stroke(aglMin_ - end, aglMin_, {uv.x, uv.y, uv.width / 2, uv.height}, false);
    populater.stroke(aglMin_, aglMax_, line, true);
    populater.stroke(aglMax_, aglMax_ + end, {middle, uv.y, uv.width / 2, uv.height}, true);
}

}
