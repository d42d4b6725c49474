#include "ui/controls/InputBox.h"
#include "base/Text.h"
#include "engine/widgets/InputField.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::UI {

COMPONENT(InputBox)

std::string firstCharacters(const std::string& text, int count) {
    if (count <= 0) return text;
    auto joinsTheLast = [](char32_t c) { // accents, voice marks, joiners and variation selectors
        return (c >= 0x300 && c < 0x370) || (c >= 0x1AB0 && c < 0x1B00) || (c >= 0x1DC0 && c < 0x1E00) ||
               (c >= 0x20D0 && c < 0x2100) || c == 0x3099 || c == 0x309A || c == 0x200D ||
               (c >= 0xFE00 && c < 0xFE10) || (c >= 0xFE20 && c < 0xFE30);
    };
    for (size_t at = 0; at < text.size();) {
        const size_t begin = at;
        if (joinsTheLast(base::nextCharacter(text, at)) && begin > 0) continue;
        if (count-- == 0) return text.substr(0, begin);
    }
    return text;
}

void InputBox::fields(engine::Fields& f) {
    f("inputField_", inputField_);
    f("hitArea_", hitArea_);
    f("editButton_", editButton_);
}

std::string InputBox::Text() const { return inputField_->text(); }
void InputBox::setText(const std::string& text) { inputField_->setText(text); }
void InputBox::forcus() { inputField_->activate(); }
void InputBox::close() { inputField_->deactivate(); }

void InputBox::created() {
    characterLimit_ = inputField_->characterLimit();
    inputField_->setCharacterLimit(0);
    if (hitArea_) hitArea_->setActive(true);
    if (editButton_) editButton_->setEnabled(false); // for devices with a keyboard on the screen
    inputField_->onChanged.add([this](const std::string& text) {
        const std::string fitting = firstCharacters(text, characterLimit_);
        if (fitting.size() != text.size()) inputField_->setText(fitting);
        if (const auto told = onChanged) told(fitting);
    });
}

}
