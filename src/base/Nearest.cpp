/*
 * Picks from a list of known names those close to a misspelt one and words them as a question.
 * Each name passes a cheap check of its length, then gets a distance, and the nearest few are
 * told.
 */
#include "base/Nearest.h"
#include <algorithm>
#include <cctype>
#include <numeric>
#include <utility>

namespace base {

namespace {

constexpr size_t Most = 3; // names that are told

// How many letters have to be put in, left out, changed, or swapped with their neighbour. The case doesn't count.
size_t editsBetween(std::string_view a, std::string_view b) {
    const auto same = [](char x, char y) { return std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)); };
    // Only three rows of the table are kept: two letters back, one letter back, and the current
    // one. `before` is empty in the first round, hence i > 1 below.
    std::vector<size_t> before, last(b.size() + 1), row(b.size() + 1);
    std::iota(last.begin(), last.end(), size_t(0));
    for (size_t i = 1; i <= a.size(); ++i) {
        row[0] = i;
        for (size_t j = 1; j <= b.size(); ++j) {
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + !same(a[i - 1], b[j - 1])});
            if (i > 1 && j > 1 && same(a[i - 1], b[j - 2]) && same(a[i - 2], b[j - 1]))
                row[j] = std::min(row[j], before[j - 2] + 1);
        }
        before = std::exchange(last, row);
    }
    return last.back();
}

}

std::string nearestNames(std::string_view misspelt, const std::vector<std::string_view>& known) {
    std::vector<std::pair<size_t, std::string_view>> near;
    for (const std::string_view name : known) {
        const size_t shorter = std::min(misspelt.size(), name.size()), longer = std::max(misspelt.size(), name.size());
        if (longer - shorter > 1 + longer / 3) continue;
        // "Text" for "TextBox" would take 3 edits where 2 are allowed; as a beginning it counts as
        // 1. The case matters here.
        const bool isBeginning = shorter >= 4 && (name.starts_with(misspelt) || misspelt.starts_with(name));
        const size_t edits = isBeginning ? 1 : editsBetween(misspelt, name);
        if (edits <= 1 + shorter / 4) near.emplace_back(edits, name);
    }
    if (near.empty()) return "";
    std::ranges::stable_sort(near, {}, [](const auto& one) { return one.first; });
    // Only names at most one edit worse than the best stay.
    std::erase_if(near, [most = near[0].first + 1](const auto& one) { return one.first > most; });
    if (near.size() > Most) near.resize(Most);
    std::string text = "; did you mean ";
    for (size_t i = 0; i < near.size(); ++i)
        text += (i == 0 ? "\"" : i + 1 == near.size() ? " or \"" : ", \"") + std::string(near[i].second) + "\"";
    return text + "?";
}

}
