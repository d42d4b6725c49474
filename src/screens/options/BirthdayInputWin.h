#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}
namespace UI {
class UITextEx;
}

// Where the player tells the month in which she was born: chats and the shop depend on her age.
namespace Common::BirthdayInputWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using CloseAction = std::function<void(bool isStored)>;

    // `closeAction` runs once, when the window is gone; with true if the server has stored the birthday.
    static void create(CloseAction closeAction, engine::RectTransform* parent = nullptr);

    void fields(engine::Fields& f) override;

private:
    static constexpr int DAY = 1; // nobody needs to know more

    using BodyBase::setup;
    void setup(CloseAction closeAction);
    void leave(bool isStored);
    void decide();
    bool validate();
    void confirm();
    void send();
    void tell(int64_t status);
    engine::RectTransform* dialogRoot() const;

    engine::Ref<::UI::UITextEx> titleText_;
    engine::Ref<::UI::UIButtonEx> decideBtn_, closeBtn_;
    engine::Ref<UI::InputBox> yearInput_, monthInput_;
    CloseAction closeAction_;
    engine::Serial apiDisp_;
    int year_ = 0, month_ = 0;
};

}
