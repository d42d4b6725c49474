#include "ui/OutlineEx.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <span>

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

// A full turn in so many steps: they are the same for all texts, and numbers in a battle change in every frame.
static std::span<const engine::Vector2> stepsAround(int count) {
    static std::array<std::vector<engine::Vector2>, OutlineEx::MostCopies + 1> known;
    std::vector<engine::Vector2>& steps = known[size_t(count)];
    for (int i = int(steps.size()); i < count; ++i) {
        const float angle = float(i) * 6.2831855f / float(count);
        steps.push_back({std::cos(angle), std::sin(angle)});
    }
    return steps;
}

void OutlineEx::changeMesh(std::vector<UiVertex>& triangles) {
    const int copies = std::clamp(outlineNum_, 0, MostCopies);
    static std::vector<UiVertex> original, tinted;
    original = triangles;
    triangles.clear();
    triangles.reserve(original.size() * size_t(copies + 1 + withShadow_));
    const auto tint = [&](Colour32 colour) {
        tinted = original;
        const uint32_t alpha = colour.a;
        for (UiVertex& vertex : tinted) {
            if (multSrcAlpha_) colour.a = uint8_t(alpha * vertex.colour.a / 255);
            vertex.colour = colour;
        }
    };
    const auto copy = [&](engine::Vector2 way) {
        const size_t first = triangles.size();
        triangles.insert(triangles.end(), tinted.begin(), tinted.end());
        for (UiVertex *vertex = &triangles[first], *end = vertex + tinted.size(); vertex != end; ++vertex) {
            vertex->position.x += way.x;
            vertex->position.y += way.y;
        }
    };
    if (original.empty()) return;
    if (withShadow_) tint(shadowCol_), copy(shadowPos_);
    if (copies > 0) tint(outlineCol_);
    for (const engine::Vector2 step : stepsAround(copies)) copy(step * outlineW_);
    triangles.insert(triangles.end(), original.begin(), original.end()); // last, over its copies
}

}
