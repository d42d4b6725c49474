/*
 * Holds the readings of one message, with the tag patterns that find them in the text. Each
 * reading keeps its word's place in the text without tags, and makes its label from the player's
 * template when the writing gets there. Template, speed and animation are read at that moment,
 * while the view timing is fixed when the reading is added.
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Font;
class Text;
}

namespace UI {

// Shows the readings of words above them, each when the text has reached its word. Positions count UTF-16 units.
class StoryRubyPlayer : public ComponentEx {
public:
    static constexpr const char* TAG = "<ruby>.*?</ruby>";
    // Meant for a single match of TAG: the greedy groups would otherwise reach across to a later
    // reading in the same text.
    static constexpr const char* PATTERN =
        R"(<ruby>\s*<rb>\s*(?<body>.+)\s*</rb>\s*<rt>\s*(?<ruby>.+)\s*</rt>\s*</ruby>)";
    static constexpr const char* BODY = "${body}";
    static constexpr const char* RUBY = "${ruby}";
    enum class ViewTiming { CenterOfLine, BeginningOfLine, EndOfLine }; // which character of the word brings it

    class Ruby {
    public:
        Ruby(std::string ruby, std::string body, int index, int rawLength, ViewTiming timing);
        engine::Text* setup(StoryRubyPlayer& player, float bodyShowSpeed, bool isAnim); // shows it
        bool isOpenIndex(int index) const { return index >= viewIndex_; }
        void flushShow();
        void destroy();
        float getBodyCharaWidth(const engine::Font& font) const; // at the font's own size
        static std::string removeColorTag(const std::string& text);
        void setAnchoredPosition(float x, float y) { anchoredPosition_ = {x, y}; }
        void setSizeDelta(float x, float y) { sizeDelta_ = {x, y}; }
        int BodyLength() const { return bodyLength_; }
        int Index() const { return index_; }
        int Offset() const { return rawLength_ - bodyLength_; }
        bool isShow = false;

    private:
        engine::Ref<engine::Text> obj_;
        std::string ruby_, body_;
        // All in UTF-16 units. rawLength_ covers the word with its tags and reading, the others
        // count in the text without tags.
        int bodyLength_, index_, viewIndex_, rawLength_;
        engine::Vector2 anchoredPosition_, sizeDelta_;
    };

    void addRuby(const std::string& ruby, const std::string& body, int rawIndex, int rawLength);
    void setupRuby(const std::string& body, const engine::Text& text); // finds their places
    void checkAndOpenRuby(int index);
    void flushRuby();
    void clear();

    void setRubyTemplate(engine::Text* rubyTemplate) { rubyTemplate_ = rubyTemplate; }
    void setRubyPosition(float height) { rubyPosition_ = height; }
    void setViewTiming(ViewTiming timing) { viewTiming_ = timing; }
    void setBodyShowSpeed(float speed) { bodyShowSpeed_ = speed; }
    void setRubyAnim(bool on) { isAnim_ = on; }
    const std::vector<Ruby>& RubyObjects() const { return rubyObjects_; }

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Text> rubyTemplate_;
    // It also gives the label its height, scaled: 0.5 * 38 = 19 with the defaults.
    float rubyPosition_ = 38; // above the line
    engine::Vector3 rubyScale_{0.5f, 0.5f, 0.5f};
    ViewTiming viewTiming_ = ViewTiming::CenterOfLine;
    std::vector<Ruby> rubyObjects_;
    float bodyShowSpeed_ = 1;
    bool isAnim_ = true;
};
// The numbers follow the order of the enumerators, so both have to change together.
ENUM_NAMES(StoryRubyPlayer::ViewTiming, {"CenterOfLine", 0}, {"BeginningOfLine", 1}, {"EndOfLine", 2})

}
