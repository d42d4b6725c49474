/*
 * Opens a number pad and hands the typed text to the caller's callback. Buttons and keyboard both
 * change number_, and refresh must follow each change to bring the display up to date.
 */
#include "screens/quest/IDSearchWin.h"
#include "engine/machine/Input.h"
#include "sound/Player.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::IDSearchWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;

void Body::Number::push(int digit) {
    // At seven digits the last one is replaced: 1234567 and then 8 gives 1234568. The digit must
    // lie between 0 and 9, as a longer number would add several characters and slip past this test
    // for equality.
    if (code_.size() == DIGIT_COUNT) code_.pop_back();
    code_ += std::to_string(digit);
}

void Body::fields(engine::Fields& f) {
    f("submitButton_", submitButton_);
    f("closeButton_", closeButton_);
    f("numberText_", numberText_);
    f("buttons_", buttons_, 10);
    f("clearBtn_", clearBtn_);
}

void Body::create(std::function<void(const std::string& code)> onSubmit, std::function<void(Body* body)> onLoaded) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "IDSearchWindow",
                               {.size = engine::Vector2(694, 760),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [onSubmit, onLoaded](Body* body) {
                                   // Stored before setup, while onLoaded comes last and so
                                   // receives a window that is fully wired.
                                   body->onSubmit_ = onSubmit;
                                   body->setup();
                                   if (onLoaded) onLoaded(body);
                               });
}

void Body::setup() {
    submitButton_->onClick.add([this] {
        // A copy is called, so the callback stays alive even if it closes this window. An empty
        // entry is submitted as an empty string, without the hyphen.
        if (auto told = onSubmit_) told(number_.getCode(false));
    });
    closeButton_->onClick.add([this] { close(nullptr, false); });
    confirmBy(submitButton_);
    for (size_t i = 0; i < buttons_.size(); i++)
        buttons_[i]->onClick.add([this, i] {
            number_.push(int(i));
            refresh();
        });
    clearBtn_->onClick.add([this] {
        number_.clear();
        refresh();
    });
    refresh();
}

void Body::eachUpdate() {
    using engine::Input, engine::Key;
    if (!Parent()->get<InputSystem::SystemButtonListener>()->IsControllableNow()) return;
    // Relies on the digit keys being numbered in a row. The button itself is pressed, so typing
    // takes the same path as tapping.
    for (size_t i = 0; i < buttons_.size(); i++)
        if (Input::keyDown(Key(int(Key::Alpha0) + int(i))) || Input::keyDown(Key(int(Key::Keypad0) + int(i))))
            buttons_[i]->forcePress();
    if (!Input::keyDown(Key::Backspace)) return;
    // No button removes a single digit, since clearBtn_ empties the whole entry. Backspace
    // therefore edits number_ itself and borrows that button's sound.
    number_.pop();
    refresh();
    Sound::Player::playSE(clearBtn_->TappedSE());
}

void Body::refresh() { numberText_->setText(number_.getCode(true)); }

}
