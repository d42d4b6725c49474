/*
 * Splits a tagged message into plain UTF-16 units, colour runs and readings, then reveals the
 * units as time passes. Setting a message or creating the component runs initParam, which prepares
 * all of this and shows the empty beginning. From then on eachUpdate turns elapsed time into
 * steps, and each refresh puts the colour tags back into the part shown and tells the ruby player
 * how far it has come.
 */
#include "ui/text/StoryTextPlayer.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Text.h"
#include "ui/text/StoryRubyPlayer.h"
#include <cmath>

namespace UI {

COMPONENT(StoryTextPlayer)

using base::Regex;

static const std::u16string_view endTag = u"</color>";

static const Regex& colorRun() {
    static const Regex run(R"(<color=#[a-f_0-9]{8}>\s*(?<body>.+)\s*</color>)");
    return run;
}

void StoryTextPlayer::fields(engine::Fields& f) { f("streamingDelaySec", streamingDelaySec); }

void StoryTextPlayer::created() {
    targetUIText_ = get<engine::Text>();
    if (!targetUIText_)
        throw Diagnostics::SystemError(
            "対象のTextコンポーネントが見つかりません。同じオブジェクトに追加してください。");
    rubyPlayer_ = get<StoryRubyPlayer>();
    initParam();
}

void StoryTextPlayer::Text(const std::string& message) {
    // text_ loses its tags in initParam, so the message is compared in both its tagged and its
    // stripped form.
    if (message == source_ || message == text_) return;
    source_ = text_ = message;
    if (targetUIText_) initParam();
}

// --- tags

std::string StoryTextPlayer::convertRubyTag(const std::string& text, const OnMatch& onMatch) {
    static const Regex tag(StoryRubyPlayer::TAG), pattern(StoryRubyPlayer::PATTERN);
    return tag.replace(text, [&](const Regex::Match& match) {
        const std::string body = pattern.replace(match[0], StoryRubyPlayer::BODY);
        if (onMatch) onMatch(match[0], match.at(), body);
        return body;
    });
}

std::string StoryTextPlayer::convertColorTag(const std::string& text) {
    return convertRubyTag(colorRun().replace(text, "${body}"));
}

static int lengthOf(std::string_view text) { return int(base::toUtf16(text).size()); }

// Leaves isPaused_ alone: a message set during a pause stays unwritten until the pause is cleared.
void StoryTextPlayer::initParam() {
    elapsedTime_ = 0;
    stepfontCount_ = 0;
    isFlushed_ = false;
    if (rubyPlayer_) {
        // Readings keep their colours; where words begin counts without any.
        static const Regex readingOrColor("<rt>.+?</rt>|<color=#[a-f_0-9]{8}>.+?</color>");
        static const Regex pattern(StoryRubyPlayer::PATTERN);
        // The lazy match cuts out one run at a time, so that the greedy group of colorRun() can't
        // join two of them.
        const std::string plain = readingOrColor.replace(text_, [](const Regex::Match& match) {
            return match[0].starts_with("<rt>") ? std::string(match[0]) : colorRun().replace(match[0], "${body}");
        });
        rubyPlayer_->clear();
        // Matches are placed in bytes but readings count UTF-16 units: 漢字 is 6 bytes and 2 units,
        // hence lengthOf.
        convertRubyTag(plain, [&](std::string_view match, size_t at, const std::string& body) {
            rubyPlayer_->addRuby(pattern.replace(match, StoryRubyPlayer::RUBY), body,
                                 lengthOf(std::string_view(plain).substr(0, at)), lengthOf(match));
        });
    }
    units_ = base::toUtf16(convertRubyTag(text_));
    setupTextColor();
    text_ = base::toUtf8(units_);
    // Needs the text without tags, and has to come before refreshUIText, which may already open a
    // reading at the very start.
    if (rubyPlayer_) rubyPlayer_->setupRuby(text_, *targetUIText_);
    tellWriting();
    refreshUIText();
}

void StoryTextPlayer::tellWriting() {
    if (!onWriting) return;
    // The longest ending comes first, or "\r\n" would lose its "\n" and keep the "\r".
    for (const std::string_view end : {"\r\n", "\n", "\r"})
        if (text_.ends_with(end)) return onWriting(text_.substr(0, text_.size() - end.size()));
    onWriting("");
}

void StoryTextPlayer::setupTextColor() {
    colorTagInfoList_.clear();
    static const Regex opening("<color=#[a-f_0-9]{8}>");
    const std::string message = base::toUtf8(units_);
    const auto starts = opening.all(message);
    if (starts.empty()) return;
    size_t ends = 0;
    for (size_t at = 0; (at = units_.find(endTag, at)) != units_.npos; at += endTag.size()) ++ends;
    // A single opening without an end colours the rest of the message.
    if (ends == 0) {
        units_ += endTag;
        ends = 1;
    }
    // With unequal numbers no run is recorded, and the tags stay in the text as ordinary
    // characters.
    if (ends != starts.size()) return;

    std::vector<ColorTagInfo> runs;
    size_t removed = 0;
    for (const auto& start : starts) {
        // In "ab<color=#ff0000ff>cd</color>e" the tag of 17 units is at 2 and the end at 21, so
        // the length is 21 - 2 - 17 = 2. The next run's index is then reduced by 17 + 8 = 25.
        const size_t at = size_t(lengthOf(std::string_view(message).substr(0, start.at())));
        const std::u16string tag = base::toUtf16(start[0]);
        const size_t end = units_.find(endTag, at);
        if (end == units_.npos) return; // they don't pair
        runs.push_back({at - removed, at, end - at - tag.size(), tag});
        removed += tag.size() + endTag.size();
    }
    colorTagInfoList_ = std::move(runs);
    static const Regex tags("<color=#[a-f_0-9]{8}>|</color>");
    units_ = base::toUtf16(tags.replace(base::toUtf8(units_), ""));
}

std::u16string StoryTextPlayer::transTextColor(size_t count) const {
    std::u16string shown = units_.substr(0, count);
    for (const ColorTagInfo& run : colorTagInfoList_) {
        // Runs go in from left to right, since insertIndex counts the tags of the runs before. A
        // run that hasn't begun is left out.
        if (run.index >= count || run.insertIndex > shown.size()) continue;
        shown.insert(run.insertIndex, run.startTag);
        const size_t end = run.insertIndex + run.length + run.startTag.size();
        // A run shown in part is closed at the present end, so the tags stay paired while it
        // grows.
        shown.insert(std::min(end, shown.size()), endTag);
    }
    return shown;
}

// --- writing

void StoryTextPlayer::refreshUIText() {
    targetUIText_->setText(base::toUtf8(transTextColor(stepfontCount_)));
    if (rubyPlayer_) rubyPlayer_->checkAndOpenRuby(int(stepfontCount_));
}

void StoryTextPlayer::flushUIText() {
    if (isPaused_) return;
    isFlushed_ = isPaused_ = true;
    stepfontCount_ = units_.size();
    refreshUIText();
}

void StoryTextPlayer::eachUpdate() {
    if (isPaused_ || isFlushed_) return;
    if (streamingDelaySec <= 0.00001f) return flushUIText();
    elapsedTime_ += Timer::Statics::fixedDeltaT(2, false);
    if (elapsedTime_ < streamingDelaySec) return;
    // One frame may write several characters: 0.06 at a delay of 0.025 gives 2 steps and leaves
    // 0.01 for later.
    const int steps = int(elapsedTime_ / streamingDelaySec);
    elapsedTime_ = std::fmod(elapsedTime_, streamingDelaySec);
    for (int i = 0; i < steps && !isPaused_ && !isFlushed_; ++i) step();
}

void StoryTextPlayer::step() {
    while (stepfontCount_ < units_.size()) {
        const char16_t c = units_[stepfontCount_++];
        // The return is already counted, so writing goes on behind it once the pause is cleared.
        if (c == u'\r') {
            isPaused_ = true;
            elapsedTime_ = 0;
            return;
        }
        if (c == 0 || (c >= 7 && c <= 12)) continue; // draws nothing: the next one comes along
        const bool isHalf = c >= 0xD800 && c < 0xDC00;
        // Takes the second half of a surrogate pair along, as half a character can't be converted
        // to UTF-8.
        if (isHalf && stepfontCount_ < units_.size()) ++stepfontCount_;
        return refreshUIText();
    }
    // Reached one step after the last visible character, when nothing is left to show.
    isFlushed_ = true;
}

}
