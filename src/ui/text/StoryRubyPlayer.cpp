/*
 * Turns readings into labels above their words. Readings are added in text order, setupRuby then
 * measures where their words stand in the finished text, and checkAndOpenRuby creates the labels
 * that are due as the writing goes on. Places are stored in the readings and copied when a label
 * is created, so measuring has to come before opening.
 */
#include "ui/text/StoryRubyPlayer.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "engine/widgets/Text.h"

namespace UI {

COMPONENT(StoryRubyPlayer)

using engine::Vector2;

void StoryRubyPlayer::fields(engine::Fields& f) {
    f("rubyTemplate_", rubyTemplate_);
    f("rubyPosition_", rubyPosition_);
    f("rubyScale_", rubyScale_);
    f("viewTiming_", viewTiming_);
}

// --- one reading

std::string StoryRubyPlayer::Ruby::removeColorTag(const std::string& text) {
    static const base::Regex tags("<color=#[a-fA-F_0-9]{8}>|</color>");
    return tags.replace(text, "");
}

StoryRubyPlayer::Ruby::Ruby(std::string ruby, std::string body, int index, int rawLength, ViewTiming timing)
    : ruby_(std::move(ruby)), body_(removeColorTag(body)), index_(index), rawLength_(rawLength) {
    bodyLength_ = int(base::toUtf16(body_).size());
    // For a word of 3 units at index 5 this is 7 at the end, 5 at the beginning, and 5 + 4 / 2 - 1
    // = 6 in the middle.
    viewIndex_ = index_ + (timing == ViewTiming::EndOfLine         ? bodyLength_ - 1
                           : timing == ViewTiming::BeginningOfLine ? 0
                                                                   : (bodyLength_ + 1) / 2 - 1);
}

float StoryRubyPlayer::Ruby::getBodyCharaWidth(const engine::Font& font) const {
    float width = 0;
    for (size_t at = 0; at < body_.size();) width += font.advance(base::nextCharacter(body_, at));
    return width;
}

engine::Text* StoryRubyPlayer::Ruby::setup(StoryRubyPlayer& player, float bodyShowSpeed, bool isAnim) {
    // An existing label is kept as it is. Without a template isShow stays false, so the next check
    // tries again.
    if (obj_ || !player.rubyTemplate_) return obj_;
    obj_ = engine::instantiate(player.rubyTemplate_, player.transform());
    engine::RectTransform& rect = *obj_->rectTransform();
    rect.setAnchors({0, 0.5f}, {0, 0.5f});
    rect.setLocalPosition({rect.localPosition().xy(), 0});
    rect.setLocalScale(player.rubyScale_);
    rect.setAnchoredPosition(anchoredPosition_);
    rect.setSizeDelta(sizeDelta_);
    obj_->setText(ruby_);
    obj_->object()->setActive(true);
    if (auto* animator = obj_->get<engine::TextAnimator>()) {
        animator->setEnabled(isAnim);
        animator->setSpeed(bodyShowSpeed);
        // Later words wait longer: viewIndex_ 6 at speed 2 gives 6 / 10 / 2 = 0.3. The speed must
        // not be 0.
        animator->setStartDelay(float(viewIndex_) / 10 / bodyShowSpeed);
        animator->play();
    }
    isShow = true;
    return obj_;
}

void StoryRubyPlayer::Ruby::flushShow() {
    if (auto* animator = obj_ ? obj_->get<engine::TextAnimator>() : nullptr) {
        animator->setProgress(1);
        animator->stop();
    }
    isShow = true;
}

void StoryRubyPlayer::Ruby::destroy() {
    if (obj_) engine::destroy(obj_->object());
    obj_ = nullptr;
    isShow = false;
}

// --- all of them

void StoryRubyPlayer::addRuby(const std::string& ruby, const std::string& body, int rawIndex, int rawLength) {
    // rawIndex still counts the tags of the readings before it. If the first took 36 units for a
    // word of 2, one at 40 moves to 40 - 34 = 6. This needs readings in text order, and a clear()
    // before a new message.
    for (const Ruby& each : rubyObjects_) rawIndex -= each.Offset();
    rubyObjects_.emplace_back(ruby, body, rawIndex, rawLength, viewTiming_);
}

void StoryRubyPlayer::setupRuby(const std::string& body, const engine::Text& text) {
    const engine::Font* font = text.font();
    if (!font) return;
    const float size = float(text.fontSize()) / float(font->size());
    const float lineStep = text.lineSpacing() * font->lineHeight() * size;
    float x = 0, down = 0;
    int index = 0;
    for (size_t at = 0; at < body.size();) {
        for (Ruby& each : rubyObjects_) {
            if (each.Index() != index) continue;
            const float width = each.getBodyCharaWidth(*font) * size;
            // The middle of the word, from the left edge. With rubyPosition_ 38 and a line step of
            // 40, a word in the second line gets 38 - 40 = -2.
            each.setAnchoredPosition(x + width / 2, rubyPosition_ - down);
            each.setSizeDelta(width / 2, rubyScale_.y * rubyPosition_);
            break;
        }
        const char32_t c = base::nextCharacter(body, at);
        // A character beyond U+FFFF is a surrogate pair, so it counts twice, as it does in
        // Index().
        index += c > 0xFFFF ? 2 : 1;
        if (c == U'\n') {
            down += lineStep;
            x = 0;
        } else if (c >= U' ') {
            x += font->advance(c) * size;
        }
    }
}

void StoryRubyPlayer::checkAndOpenRuby(int index) {
    for (Ruby& each : rubyObjects_)
        if (!each.isShow && each.isOpenIndex(index)) each.setup(*this, bodyShowSpeed_, isAnim_);
}

void StoryRubyPlayer::flushRuby() {
    for (Ruby& each : rubyObjects_) each.flushShow();
}

void StoryRubyPlayer::clear() {
    for (Ruby& each : rubyObjects_) each.destroy();
    rubyObjects_.clear();
}

}
