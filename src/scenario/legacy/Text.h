#pragma once
#include <string>
#include <vector>

namespace Script {

// Shows a text character by character.
class StreamText {
public:
    const std::string& Text() const { return dstText_; }
    void setText(const std::string& text);
    float Delay = 0; // seconds for a character; 0 shows all at once
    bool IsDone() const { return textLength_ == srcText_.size(); }
    void update(); // once a frame
    void step();   // control characters come with the next letter

private:
    std::u16string srcText_;
    std::string dstText_;
    size_t textLength_ = 0;
    float restTime_ = 0.25f;
};

// Covers what players must not write, at first the tags of rich text.
class StringFilter {
public:
    static StringFilter create(const std::vector<std::string>& patterns, bool isOverwrite);
    void setup(const std::vector<std::string>& patterns, bool isOverwrite);
    std::string filter(std::string text) const; // as long as before
    bool isIncludedUnusable(const std::string& text) const;

private:
    std::vector<std::string> unusableRegexList_{"<b>",        "</b>",    "<i>",         "</i>",
                                                "<size=.*?>", "</size>", "<color=.*?>", "</color>"};
};

}
