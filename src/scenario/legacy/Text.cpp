/*
 * Reveals a text bit by bit as time passes, and covers or detects unwanted patterns in a text.
 * StreamText keeps its source in UTF-16 so that textLength_ counts characters rather than bytes,
 * and update() turns elapsed time into calls of step().
 */
#include "scenario/legacy/Text.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "core/time/TimerStatics.h"
#include <cmath>

namespace Script {

static bool isEscapeCode(char16_t c) { return (c >= 7 && c <= 10) || c == 12 || c == 13; }

void StreamText::setText(const std::string& text) {
    srcText_ = base::toUtf16(text);
    textLength_ = 0;
    restTime_ = Delay;
    if (Delay > 0) return;
    textLength_ = srcText_.size();
    dstText_ = text;
}

// For a line feed followed by ab the first step passes the line feed and shows it together with a.
void StreamText::step() {
    while (textLength_ < srcText_.size() && isEscapeCode(srcText_[textLength_])) ++textLength_;
    textLength_ = std::min(textLength_ + 1, srcText_.size());
    dstText_ = base::toUtf8(srcText_.substr(0, textLength_));
}

void StreamText::update() {
    restTime_ -= Timer::Statics::fixedDeltaT(2, false);
    if (restTime_ > 0 || IsDone()) return;
    if (Delay <= 0) return setText(base::toUtf8(srcText_));
    // Catches up after a long frame: 0.12 seconds overdue with a Delay of 0.05 gives 2 + 1 = 3
    // steps.
    for (int steps = int(std::abs(restTime_) / Delay) + 1; steps > 0 && !IsDone(); --steps) step();
    restTime_ = Delay;
}

StringFilter StringFilter::create(const std::vector<std::string>& patterns, bool isOverwrite) {
    StringFilter filter;
    filter.setup(patterns, isOverwrite);
    return filter;
}
void StringFilter::setup(const std::vector<std::string>& patterns, bool isOverwrite) {
    if (isOverwrite) unusableRegexList_.clear();
    unusableRegexList_.insert(unusableRegexList_.end(), patterns.begin(), patterns.end());
}

std::string StringFilter::filter(std::string text) const {
    for (const std::string& pattern : unusableRegexList_) {
        std::vector<std::string> found;
        for (const auto& match : base::Regex(pattern).all(text)) found.emplace_back(match[0]);
        for (const std::string& match : found) {
            const std::string stars(base::toUtf16(match).size(), '*');
            // An empty match is skipped, as it would be found for ever without moving on. Going on
            // behind the stars keeps a match made of stars from being found again.
            for (size_t at = 0; !match.empty() && (at = text.find(match, at)) != text.npos; at += stars.size())
                text.replace(at, match.size(), stars);
        }
    }
    return text;
}
bool StringFilter::isIncludedUnusable(const std::string& text) const {
    for (const std::string& pattern : unusableRegexList_)
        if (base::Regex(pattern).matches(text)) return true;
    return false;
}

}
