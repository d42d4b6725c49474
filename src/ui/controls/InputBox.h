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
    engine::InputField* CoreInputField() const { return inputField_.get(); }
    void forcus(); // begins to type
    void close();  // ends it

    // For a keyboard on the screen, which no device has here.
    enum class KeyboardType { Default, NumberPad };
    void setkeyboardType(KeyboardType) {}
    std::function<void(const std::string& text)> onChanged;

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
