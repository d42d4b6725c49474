#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Text;
}

namespace UI {

class StoryRubyPlayer;

// Writes a message of a story into the text beside it, character by character. The message may hold
// <ruby><rb>漢字</rb><rt>かんじ</rt></ruby> and <color=#rrggbbaa>…</color>. At a carriage return it pauses until
// `IsPaused` is cleared.
class StoryTextPlayer : public ComponentEx {
public:
    std::function<void(const std::string& text)> onWriting; // once for each message
    float streamingDelaySec = 0.025f;                       // for each character

    const std::string& Text() const { return text_; } // without tags
    void Text(const std::string& message);            // the present one again changes nothing
    bool IsPaused() const { return isPaused_; }
    void IsPaused(bool paused) { isPaused_ = paused; }
    bool IsFlushed() const { return isFlushed_; }
    StoryRubyPlayer* Ruby() const { return rubyPlayer_; }
    void flushUIText(); // shows all, and pauses; nothing while it pauses

    using OnMatch = std::function<void(std::string_view match, size_t at, const std::string& body)>;
    static std::string convertRubyTag(const std::string& text, const OnMatch& onMatch = nullptr);
    static std::string convertColorTag(const std::string& text);

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct ColorTagInfo {
        size_t index, insertIndex, length; // in the stripped text; in the tagged one; between the tags
        std::u16string startTag;
    };
    void initParam();
    void setupTextColor();
    void tellWriting();
    void refreshUIText();
    std::u16string transTextColor(size_t count) const;
    void step();

    std::string source_, text_;
    std::u16string units_; // of the text
    bool isPaused_ = false, isFlushed_ = false;
    float elapsedTime_ = 0;
    size_t stepfontCount_ = 0;
    engine::Ref<engine::Text> targetUIText_;
    engine::Ref<StoryRubyPlayer> rubyPlayer_;
    std::vector<ColorTagInfo> colorTagInfoList_;
};

}
