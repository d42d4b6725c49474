#include "ui/OutlineEx.h"
#include <algorithm>
#include <cmath>

namespace Core::UI {

COMPONENT(OutlineEx)

using engine::Colour32;
using engine::UiVertex;

void OutlineEx::fields(engine::Fields& f) {
    f("outlineCol_", outlineCol_);
    f("outlineW_", outlineW_);
    f("outlineNum_", outlineNum_);
    f("multSrcAlpha_", multSrcAlpha_);
    f("withShadow_", withShadow_);
    f("shadowCol_", shadowCol_);
    f("shadowPos_", shadowPos_);
}

void OutlineEx::created() { outlineNum_ = std::clamp(outlineNum_, 0, MostCopies); }
void OutlineEx::setOutlineNum(int count) { ApplyVal(outlineNum_, std::clamp(count, 0, MostCopies)); }

void OutlineEx::changeMesh(std::vector<UiVertex>& triangles) {
    const int copies = std::clamp(outlineNum_, 0, MostCopies);
    static std::vector<UiVertex> all; // its memory serves all outlines
    all.clear();
    all.reserve(triangles.size() * size_t(copies + 1 + withShadow_));
    auto copy = [&](engine::Vector2 way, Colour32 colour) {
        for (UiVertex vertex : triangles) {
            vertex.position += engine::Vector3(way);
            const uint8_t alpha = multSrcAlpha_ ? uint8_t(float(colour.a * vertex.colour.a) / 255.f) : colour.a;
            vertex.colour = {colour.r, colour.g, colour.b, alpha};
            all.push_back(vertex);
        }
    };
    if (withShadow_) copy(shadowPos_, shadowCol_);
    for (int i = 0; i < copies; ++i) {
        const float angle = float(i) * 6.2831855f / float(copies);
        copy({outlineW_ * std::cos(angle), outlineW_ * std::sin(angle)}, outlineCol_);
    }
    all.insert(all.end(), triangles.begin(), triangles.end()); // drawn last, over its copies
    triangles.swap(all);
}

}
