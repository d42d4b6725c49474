/*
 * Shows a story line page by page and runs a text animator over each page. playCoroutine turns the
 * marks into control characters with convMsg, cuts the line at PageEnd, and takes each page
 * through write, animate and the wait for the reader. Without a text and an animator from setup it
 * ends at once. EffectiveTextEx keeps this sequence and puts in its own text by overriding the
 * virtual steps.
 */
#include "scenario/view/EffectiveText.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Text.h"
#include "scenario/Util.h"
#include "scenario/view/RubyableText.h"
#include "sound/Player.h"
#include "ui/text/StoryRubyPlayer.h"
#include "ui/text/StoryTextPlayer.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(EffectiveText)
COMPONENT(EffectiveTextEx)

using engine::nextFrame;
using engine::Routine;

constexpr char PageEnd = '\b';

// Stepping on by to.size() keeps the inserted text from being searched again. from must not be
// empty, or the loop would never end.
static bool replaceAll(std::string& text, std::string_view from, std::string_view to) {
    bool any = false;
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size(), any = true)
        text.replace(at, from.size(), to);
    return any;
}

// The page mark with a line break behind it goes first, or the next page would begin with that
// break: A\!, break, B\@ becomes A, PageEnd, B, \r and gives true. The results are kept apart
// because joining the calls with || would skip later replacements.
bool EffectiveText::convMsg(std::string& message) {
    constexpr std::string_view page(&PageEnd, 1);
    const bool isPaged = replaceAll(message, "\\!\n", page);
    const bool isPagedToo = replaceAll(message, "\\!", page);
    replaceAll(message, "\\n", "\n");
    const bool isPaused = replaceAll(message, "\\@", "\r");
    return isPaged || isPagedToo || isPaused;
}

// --- set-up

void EffectiveText::bind(engine::TextAnimator* animator, KeyWait keyWait, Test isClick) {
    animator_ = animator;
    keyWaitCallback_ = std::move(keyWait);
    isClickCheck_ = isClick ? std::move(isClick) : Test([] { return engine::Input::mouseButtonDown(0); });
}

void EffectiveText::setup(UI::StoryTextPlayer* text, engine::TextAnimator* animator, KeyWait keyWait, Test isClick) {
    bind(animator, std::move(keyWait), std::move(isClick));
    if (!text) return;
    text_ = text;
    clearText();
}

void EffectiveTextEx::setup(UI::UITextEx* text, engine::TextAnimator* animator, KeyWait keyWait, Test isClick,
                            OnWriting onWriting) {
    bind(animator, std::move(keyWait), std::move(isClick));
    onWriting_ = std::move(onWriting);
    if (!text) return;
    textEx_ = text;
    clearText();
}

bool EffectiveText::hasText() const { return bool(text_); }
bool EffectiveText::IsRendererable() const { return text_ && text_->isEnabled(); }
bool EffectiveTextEx::IsRendererable() const { return animator_ && animator_->progress() >= 0.9999f; }

void EffectiveText::clearText() {
    if (text_) text_->Text("");
}
void EffectiveTextEx::clearText() {
    if (textEx_) textEx_->setText("");
}

void EffectiveText::playClickSe() const { Sound::Player::playSE(seId_); }

// --- a line

Routine EffectiveText::playCoroutine(std::string message, bool isWait) {
    if (!hasText() || !animator_) co_return;
    // Set before the marks are tested, so that a line that shows nothing counts as ended.
    isFinished_ = true;
    if (!convMsg(message)) co_return;
    begin();
    isFinished_ = false;
    // With A, PageEnd, B, end is 1 and A is written; then at is 2, end is npos, and substr cuts
    // the count down to what is left, B.
    for (size_t at = 0, end = 0; end != message.npos; at = end + 1) {
        end = message.find(PageEnd, at);
        co_await write(message.substr(at, end - at));
        co_await animate();
        if (isWait && keyWaitCallback_) co_await keyWaitCallback_();
    }
    co_await nextFrame();
    if (isAutoTextClear_) clearText();
    isFinished_ = true;
    animator_->stop();
}

Routine EffectiveText::animate() {
    animator_->setProgress(0);
    co_await nextFrame();
    animator_->play();
    // During the start delay isPlaying can still be false, and the loop below would end before the
    // motion began. A disabled animator ends both waits.
    while (animator_->startDelay() > 0 && !animator_->isPlaying() && animator_->isActiveAndEnabled())
        co_await nextFrame();
    while (animator_->isPlaying() && animator_->isActiveAndEnabled()) {
        if (isClickCheck_()) {
            // A tap completes text and motion together; the frames awaited afterwards keep the key
            // wait from reading the same tap.
            flush();
            animator_->setProgress(1);
            animator_->stop();
            co_await nextFrame();
        }
        co_await nextFrame();
    }
}

void EffectiveText::begin() {
    clearText();
    text_->IsPaused(false);
    text_->setEnabled(false);
}

Routine EffectiveText::write(std::string page) {
    text_->setEnabled(true);
    text_->IsPaused(false);
    text_->Text(page);
    while (!text_->IsPaused() && !text_->IsFlushed()) co_await nextFrame();
}

void EffectiveText::flush() {
    text_->flushUIText();
    if (UI::StoryRubyPlayer* ruby = text_->Ruby()) ruby->flushRuby();
}

// --- into a plain text

std::string EffectiveTextEx::removeLastCR(const std::string& text) {
    // The pair is tried first: if \n came before it, ab\r\n would keep its \r.
    for (const std::string_view end : {"\r\n", "\n", "\r"})
        if (text.ends_with(end)) return text.substr(0, text.size() - end.size());
    return "";
}

void EffectiveTextEx::begin() {
    clearText();
    textEx_->setEnabled(false);
}

Routine EffectiveTextEx::write(std::string page) {
    textEx_->setEnabled(true);
    textEx_->setText(page);
    if (onWriting_) onWriting_(removeLastCR(RubyableText::convertRubyTag(Util::convColorTag(page))));
    co_return;
}

}
