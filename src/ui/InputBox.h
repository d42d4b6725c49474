#pragma once
#include "core/ComponentEx.h"

namespace engine {
class InputField;
}
namespace UI {
class UIButtonEx;
}

namespace Common::UI {

// A line that the player types. Its limit counts characters as people do: one with its accents is one.
class InputBox : public ComponentEx {
public:
    std::string Text() const;
    void setText(const std::string& text); // neither cut nor told
    int CharacterLimit() const { return characterLimit_; }
    void CharacterLimit(int limit) { characterLimit_ = limit; }
    void forcus();                                          // begins to type
    std::function<void(const std::string& text)> onChanged; // by a keyboard on the screen, which no device has here

    void created() override;
    void destroyed() override { onChanged = nullptr; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::InputField> inputField_;
    engine::Ref<engine::Object> hitArea_;
    engine::Ref<::UI::UIButtonEx> editButton_;
    int characterLimit_ = 0;
};

// The first characters of a text; 0: all.
std::string firstCharacters(const std::string& text, int count);

}
