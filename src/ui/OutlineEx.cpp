/*
 * Draws an outline, and if wanted a shadow, by multiplying the triangles of a text or an image.
 * The mesh is copied aside, the copies are tinted and shifted, and the untouched original goes on
 * top. More copies give a rounder outline, and each one costs a whole mesh.
 */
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
    // One list for each count, filled when that count is first asked for. A count of 4 gives turns
    // of 0, 90, 180 and 270 degrees. The count is an index here, so callers must clamp it first.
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
    // Shared by all outlines to save allocations, so two meshes must not be changed at the same
    // time.
    static std::vector<UiVertex> original, tinted;
    original = tinted = triangles;
    // Must match the copies made below, because they are written through a bare pointer. With 8
    // copies and a shadow, 6 vertices become 60.
    triangles.resize(original.size() * size_t(copies + 1 + withShadow_));
    UiVertex* to = triangles.data();
    const auto tint = [&](Colour32 colour) {
        // Kept apart, since the loop overwrites colour.a. An outline alpha of 128 over a vertex
        // alpha of 128 gives 64.
        const uint32_t alpha = colour.a;
        for (size_t i = 0; i < original.size(); ++i) {
            if (multSrcAlpha_) colour.a = uint8_t(alpha * original[i].colour.a / 255);
            tinted[i].colour = colour;
        }
    };
    const auto copy = [&](engine::Vector2 way) {
        for (const UiVertex& from : tinted)
            *to++ = {{from.position.x + way.x, from.position.y + way.y, from.position.z}, from.colour, from.uv};
    };
    if (withShadow_) tint(shadowCol_), copy(shadowPos_);
    tint(outlineCol_);
    for (const engine::Vector2 step : stepsAround(copies)) copy(step * outlineW_);
    std::ranges::copy(original, to); // last, over its copies
}

}
