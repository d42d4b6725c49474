/*
 * Builds the meshes of the colour picker: a square of saturation and value, a bar of hues, a
 * wheel, and the triangle and cross that mark places. Each fillMesh() adds its corners first or
 * row by row and joins them by index, counted from the first one added, so the order of the add()
 * calls is part of the shape. The square, bar and wheel colour their corners through hsv() and let
 * the blend between corners do the rest; the marks use the graphic's own colour.
 */
#include "battle/photo/editor/Controls.h"
#include "math/Statics.h"
#include <cmath>

COMPONENT(BattleSnapMode::PostFx::UI::Unit::SVSquare)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::HueBar)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::HSCircle)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::TriangleLine)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::CrossMark)

namespace BattleSnapMode::PostFx::UI::Unit {

using engine::Colour32, engine::MeshFill, engine::Rect, engine::Vector2, engine::Vector3;

static Vector3 in3D(Vector2 at) { return {at.x, at.y, 0}; }

void PickerGraphic::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("forceCutoffRaycast", forceCutoffRaycast);
}
// Hue is in turns, 0 to 1, and the result is opaque.
Colour32 PickerGraphic::hsv(float hue, float saturation, float value) {
    return Colour32(PMath::Statics::hsv2rgb({hue, saturation, value, 1}));
}

void SVSquare::fillMesh(MeshFill& fill) {
    const Rect rect = pixelAdjustedRect();
    const float hue = PMath::Statics::wrap(hue_, 0.f, 1.f);
    // 41 rows make 40 strips; row i has corner 2i on the left and 2i + 1 on the right. A single
    // quad would blend its colours separately in two large triangles and show a crease along the
    // diagonal.
    for (int i = 0; i <= 40; ++i) {
        const float t = float(i) / 40, y = rect.y + rect.height * t;
        fill.add({rect.x, y, 0}, hsv(hue, 0, t));
        fill.add({rect.x + rect.width, y, 0}, hsv(hue, 1, t));
        // The last row only closes the strip below it. Going on would name corners 82 and 83,
        // while the last one is 81.
        if (i == 40) break;
        fill.triangle(2 * i, 2 * i + 1, 2 * i + 2);
        fill.triangle(2 * i + 2, 2 * i + 1, 2 * i + 3);
    }
}

void HueBar::fields(engine::Fields& f) {
    PickerGraphic::fields(f);
    f("direction_", direction_);
}
void HueBar::fillMesh(MeshFill& fill) {
    const Rect rect = pixelAdjustedRect();
    for (int i = 0; i <= 40; ++i) {
        const float t = float(i) / 40, x = rect.x + rect.width * t, y = rect.y + rect.height * t;
        // Lying, the bar lists bottom then top; standing, right then left. That way the triangles
        // below turn the same way round in both cases.
        const Vector3 ends[2] = {direction_ ? Vector3{x, rect.y, 0} : Vector3{rect.x + rect.width, y, 0},
                                 direction_ ? Vector3{x, rect.y + rect.height, 0} : Vector3{rect.x, y, 0}};
        for (Vector3 end : ends) fill.add(end, hsv(t, 1, 1));
        if (i == 40) break;
        fill.triangle(2 * i, 2 * i + 2, 2 * i + 1);
        fill.triangle(2 * i + 2, 2 * i + 3, 2 * i + 1);
    }
}

void HSCircle::fields(engine::Fields& f) {
    PickerGraphic::fields(f);
    f("overSRate_", overSRate_);
}
void HSCircle::fillMesh(MeshFill& fill) {
    constexpr int count = 100;
    const Rect rect = pixelAdjustedRect();
    const Vector2 middle = rect.centre(), radius = rect.size() * 0.5f;
    fill.add(in3D(middle), hsv(0, 0, 1));
    for (int i = 0; i < count; ++i) {
        const float hue = float(i) / count, angle = 2 * float(M_PI) * hue;
        const Vector2 out{radius.x * std::cos(angle), radius.y * std::sin(angle)};
        // Colours are full from here outwards: with an overSRate_ of 1.25 this ring lies at 0.8 of
        // the radius. Below 1 it would fall outside the rim, and 0 can't be divided by.
        fill.add(in3D(middle + out * (1 / overSRate_)), hsv(hue, 1, 1));
        fill.add(in3D(middle + out), hsv(hue, 1, 1));
    }
    for (int i = 0; i < count; ++i) {
        // Corner 0 is the centre, 2i + 1 the inner ring and 2i + 2 the rim. The remainder closes
        // the circle: for i = 99, a is 199 and b is 1.
        const int a = 2 * i + 1, b = 2 * ((i + 1) % count) + 1;
        fill.triangle(0, a, b);
        fill.triangle(a, a + 1, b);
        fill.triangle(b, a + 1, b + 1);
    }
}

// --- marks

void TriangleLine::setPos(Vector2 pos0, Vector2 pos1, Vector2 pos2) {
    pos_[0] = pos0;
    pos_[1] = pos1;
    pos_[2] = pos2;
    // The mesh holds the old corners until it is filled again.
    markVertices();
}
void TriangleLine::fillMesh(MeshFill& fill) {
    const Vector2 middle = pixelAdjustedRect().centre();
    const Colour32 tint(colour());
    for (int i = 0; i < 3; ++i) {
        const Vector2 a = pos_[i], b = pos_[(i + 1) % 3], way = (a - b).normalized();
        const Vector2 side = Vector2{-way.y, way.x} * 1.1f;
        for (Vector2 corner : {a + side, a - side, b + side, b - side}) fill.add(in3D(middle + corner), tint);
    }
    // Even steps draw an edge, odd ones join its end to the start of the next. The last step runs
    // from corners 10 and 11 back to 0 and 1.
    for (int i = 0; i < 6; ++i) { // the edges, and what fills their corners
        const int a = 2 * i, c = (2 * i + 2) % 12;
        fill.triangle(a, a + 1, c);
        fill.triangle(c, a + 1, (2 * i + 3) % 12);
    }
}

void CrossMark::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("width_", width_);
}
void CrossMark::fillMesh(MeshFill& fill) {
    const Rect rect = pixelAdjustedRect();
    // A width_ of 0.2 puts the bars between 0.4 and 0.6 of each side.
    const float p = (1 - width_) / 2, q = (1 + width_) / 2;
    const Colour32 tint(colour());
    const auto bar = [&](Vector2 from, Vector2 to) {
        fill.quad({rect.x + rect.width * from.x, rect.y + rect.height * from.y, rect.width * (to.x - from.x),
                   rect.height * (to.y - from.y)},
                  {}, tint);
    };
    // One full bar and two stubs, not two crossing bars, so a translucent tint isn't laid twice
    // over the middle.
    bar({p, 0}, {q, 1});
    bar({0, p}, {p, q});
    bar({q, p}, {1, q});
}

}
