#include "ui/text/OutlineEx.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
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

namespace {

// Reads vertices as if they stood elsewhere. What a vector takes from here is written once: numbers in a battle change
// in every frame, and each of them is ten times as long as its digits.
struct Moved {
    using iterator_category = std::random_access_iterator_tag;
    using value_type = UiVertex;
    using difference_type = ptrdiff_t;
    using pointer = const UiVertex*;
    using reference = UiVertex;

    const UiVertex* at;
    engine::Vector2 way;

    UiVertex operator*() const {
        UiVertex moved = *at;
        moved.position.x += way.x;
        moved.position.y += way.y;
        return moved;
    }
    Moved& operator++() { return ++at, *this; }
    Moved& operator--() { return --at, *this; }
    Moved& operator+=(ptrdiff_t count) { return at += count, *this; }
    ptrdiff_t operator-(const Moved& other) const { return at - other.at; }
    bool operator==(const Moved& other) const { return at == other.at; }
};

}

void OutlineEx::changeMesh(std::vector<UiVertex>& triangles) {
    const int copies = std::clamp(outlineNum_, 0, MostCopies);
    static std::vector<UiVertex> original, tinted;
    original = triangles;
    tinted.resize(original.size());
    triangles.clear();
    triangles.reserve(original.size() * size_t(copies + 1 + withShadow_));
    const auto tint = [&](Colour32 colour) {
        const uint32_t alpha = colour.a;
        int ofSource = -1;
        for (size_t i = 0; i < original.size(); ++i) {
            const UiVertex& from = original[i];
            if (multSrcAlpha_ && from.colour.a != ofSource) {
                ofSource = from.colour.a;
                colour.a = uint8_t(alpha * from.colour.a / 255);
            }
            tinted[i] = {from.position, colour, from.uv};
        }
    };
    const auto copy = [&](engine::Vector2 way) {
        const UiVertex* first = tinted.data();
        triangles.insert(triangles.end(), Moved{first, way}, Moved{first + tinted.size(), way});
    };
    if (withShadow_) tint(shadowCol_), copy(shadowPos_);
    tint(outlineCol_);
    for (const engine::Vector2 step : stepsAround(copies)) copy(step * outlineW_);
    triangles.insert(triangles.end(), original.begin(), original.end()); // last, over its copies
}

}
