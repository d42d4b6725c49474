#pragma once
#include "core/ComponentEx.h"

namespace UI {

class UITextEx;

// Breaks the lines of the text beside it as Japanese is written: no line begins with a closing mark or ends with an
// opening one, and numbers stay whole. It does so again whenever somebody changes the text.
class AutoLineFeedForUITextEx : public ComponentEx {
public:
    void forceSetFormatedText(const std::string& msg);
    std::string getFormatedText(const std::string& msg) const;
    static float getTextWidth(const UITextEx& text, const std::string& msg);
    std::vector<std::string> getWordList(const std::string& text) const; // the pieces between which it may break

    static bool isNoHeadChars(char16_t c);
    static bool isNoTailChars(char16_t c);
    static bool isNums(char16_t c);

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UITextEx> text_;
    float width_ = 0; // of a line: the rectangle's when it started
    std::optional<std::string> formatedText_, preText_;
    bool useJapaneseRule_ = true; // else it may break between any two characters
};

}
