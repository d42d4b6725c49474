#pragma once
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIFlipButton;
class UITextEx;
}

namespace Pages::Frame::QuestTop::IDSearchWin {

// Keys on which the player types the number of a room, or on her own. It stays open: whoever asked closes it.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    // What is typed, as text: zeros at its beginning count.
    class Number {
    public:
        static constexpr size_t DIGIT_COUNT = 7;
        static constexpr const char* HYPHEN = "-";
        void push(int digit); // one too many takes the place of the last one
        void pop() {
            if (!code_.empty()) code_.pop_back();
        }
        void clear() { code_.clear(); }
        std::string getCode(bool useHyphen) const { return code_.empty() && useHyphen ? HYPHEN : code_; }

    private:
        std::string code_;
    };

    static void create(std::function<void(const std::string& code)> onSubmit, std::function<void(Body* body)> onLoaded);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup();
    void refresh();

    engine::Ref<::UI::UIButtonEx> submitButton_, closeButton_;
    engine::Ref<::UI::UITextEx> numberText_;
    std::vector<engine::Ref<::UI::UIFlipButton>> buttons_; // by digit
    engine::Ref<::UI::UIFlipButton> clearBtn_;
    Number number_;
    std::function<void(const std::string&)> onSubmit_;
};

}
