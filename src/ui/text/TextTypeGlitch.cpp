/*
 * Draws a growing part of the text followed by random letters, without touching the stored text.
 * play() sets the remaining time, animate() counts it down each frame and marks the vertices, and
 * onPopulateText works out from that time what the mesh shows.
 */
#include "ui/text/TextTypeGlitch.h"
#include "base/Text.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"

namespace Common::UI {

COMPONENT(TextTypeGlitch)

void TextTypeGlitch::fields(engine::Fields& f) {
    UITextEx::fields(f);
    f("animTLen_", animTLen_);
    f("width_", width_);
    f("glitchChar_", glitchChar_);
    f("glitchSepT_", glitchSepT_);
}

static constexpr int Most = 2147483647;

TextTypeGlitch::RandomIdx::RandomIdx(int length) : lst_(size_t(std::max(0, length))) {
    rand_.Seed(uint32_t(engine::Random::range(0, Most)));
    refresh();
}
void TextTypeGlitch::RandomIdx::refresh() {
    for (int& each : lst_) each = rand_.range(0, Most);
}
int TextTypeGlitch::RandomIdx::get(int len, int idx) {
    if (lst_.size() != size_t(len)) {
        lst_.resize(size_t(len));
        refresh();
    }
    return lst_[size_t(idx)];
}

void TextTypeGlitch::enabled() {
    UITextEx::enabled();
    play();
}

void TextTypeGlitch::play() {
    stop();
    // Has to follow stop(), which sets the time to 0.
    leftAnimT_ = animTLen_;
    if (!randomIdx_) randomIdx_.emplace(width_);
    playCoroutine_ = start(animate());
}

void TextTypeGlitch::stop() {
    playCoroutine_.stop();
    leftAnimT_ = 0;
    markVertices();
}

engine::Routine TextTypeGlitch::animate() {
    for (; leftAnimT_ > 0; co_await engine::nextFrame()) {
        const float before = leftAnimT_;
        leftAnimT_ = std::max(0.f, leftAnimT_ - Timer::Statics::fixedDeltaT(2, false));
        // New letters come when a multiple of glitchSepT_ is passed: with 0.04, going from 0.13 to
        // 0.11 changes 3 to 2.
        if (int(before / glitchSepT_) != int(leftAnimT_ / glitchSepT_)) randomIdx_->refresh();
        markVertices();
    }
}

std::string TextTypeGlitch::onPopulateText(const std::string& src) const {
    if (leftAnimT_ <= 0) return src;
    const std::u16string whole = base::toUtf16(src), letters = base::toUtf16(glitchChar_);
    const int length = int(whole.size());
    // Runs from 1 - width_ to the full length. With 5 letters and width_ 3 it starts at -2,
    // showing one flickering letter; halfway it is -2 + int(3.5) = 1, one real letter and three
    // flickering.
    const int typed = 1 - width_ + int((animTLen_ - leftAnimT_) / animTLen_ * float(length + width_ - 1));
    std::u16string shown = whole.substr(0, size_t(std::clamp(typed, 0, length)));
    for (int i = std::max(0, typed); !letters.empty() && i < std::min(width_ + typed, length); ++i)
        shown += letters[size_t(randomIdx_->get(width_, i % width_)) % letters.size()];
    return base::toUtf8(shown);
}

}
