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
    const size_t size = triangles.size();
    triangles.resize(size * size_t(copies + 1 + withShadow_));
    const UiVertex* original = triangles.data() + triangles.size() - size; // drawn last, over its copies
    std::copy_n(triangles.data(), size, triangles.data() + triangles.size() - size);
    UiVertex* to = triangles.data();
    const auto copy = [&](engine::Vector2 way, Colour32 colour) {
        const uint32_t alpha = colour.a;
        for (size_t i = 0; i < size; ++i, ++to) {
            *to = original[i];
            to->position.x += way.x;
            to->position.y += way.y;
            if (multSrcAlpha_) colour.a = uint8_t(alpha * original[i].colour.a / 255);
            to->colour = colour;
        }
    };
    if (withShadow_) copy(shadowPos_, shadowCol_);
    for (int i = 0; i < copies; ++i) {
        const float angle = float(i) * 6.2831855f / float(copies);
        copy({outlineW_ * std::cos(angle), outlineW_ * std::sin(angle)}, outlineCol_);
    }
}

}
