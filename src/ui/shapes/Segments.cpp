/*
 * Draws each bar as a grid of four by four vertices and nine quads, laid out once as a table along
 * the x axis and turned for each segment. With no segments the loop adds nothing.
 */
#include "ui/shapes/Segments.h"
#include <cmath>

namespace Common::UI::Unit {

COMPONENT(Segments)

using engine::Rect, engine::Vector2;

void Segments::fields(engine::Fields& f) {
    SpriteShape::fields(f);
    f("width_", width_);
    f("xMin_", xMin_);
    f("xMax_", xMax_);
    f("y_", y_);
    f("edgeMargin_", edgeMargin_);
    f("rot_", rot_);
    f("segmentNum_", segmentNum_);
}

void Segments::fillMesh(engine::MeshFill& fill) {
    const Rect rect = pixelAdjustedRect(), uv = spriteUV();
    const Vector2 half = rect.size() * 0.5f, centre = rect.centre(), uvMiddle = uv.centre(), uvEnd = uv.max();
    const float side = width_ / 2;
    // The picture's edges lie in the margins; its middle is stretched over the bar.
    const struct {
        // The point is a share of the half size, the offset is in pixels.
        float point, offset, uv;
    } columns[] = {{xMin_, -edgeMargin_.x, uv.x},
                   {xMin_, 0, uvMiddle.x},
                   {xMax_, 0, uvMiddle.x},
                   {xMax_, edgeMargin_.x, uvEnd.x}},
      rows[] = {{y_, side + edgeMargin_.y, uvEnd.y},
                {y_, side, uvMiddle.y},
                {y_, -side, uvMiddle.y},
                {y_, -side - edgeMargin_.y, uv.y}};
    for (int k = 0; k < segmentNum_; ++k) {
        const float angle = Turn * (rot_ + float(k) / float(segmentNum_)), c = std::cos(angle), s = std::sin(angle);
        const auto turned = [c, s](float x, float y) { return Vector2{x * c - y * s, x * s + y * c}; };
        // Only the turned point is scaled, so bars keep their width in a stretched rectangle. With
        // half sizes 100 and 50, a point at 0.5 lies 50 out to the right but 25 upwards.
        for (const auto& column : columns)
            for (const auto& row : rows)
                fill.add(centre + turned(column.point, row.point) * half + turned(column.offset, row.offset), colour(),
                         {column.uv, row.uv});
        for (int i = 0; i < 3; ++i)
            for (int j = 0; j < 3; ++j) {
                // Each bar owns sixteen vertices: the second bar's first quad joins 16, 17, 20 and
                // 21.
                const int a = 16 * k + 4 * i + j, b = a + 4;
                fill.triangle(a, b, a + 1);
                fill.triangle(a + 1, b, b + 1);
            }
    }
}

}
