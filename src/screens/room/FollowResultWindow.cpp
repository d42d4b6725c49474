/*
 * Builds a small window that shows a player's name with an OK button. The button and the back
 * button both end in leave(), so the caller's action runs whichever way the window is left.
 */
#include "screens/room/FollowResultWindow.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Common::FollowWin {

COMPONENT(FollowResultWindow)

using Sub::UI::SimpleWindow::SimpleWindow;

void FollowResultWindow::fields(engine::Fields& f) {
    f("name_", name_);
    f("okButton_", okButton_);
}

// The action runs before the window is closed, and may be empty.
static void leave(SimpleWindow* window, const FollowResultWindow::Action& closeAction) {
    if (closeAction) closeAction();
    window->close(false, nullptr, false);
}

SimpleWindow* FollowResultWindow::create(engine::RectTransform* parent, const std::string& name, Action closeAction) {
    // There is no close button, which leaves OK and back as the ways out; each holds its own copy
    // of the action.
    return SimpleWindow::create<FollowResultWindow>(
        parent, "FollowResultWindow",
        {.size = engine::Vector2{722, 400},
         .backButtonCallback = [closeAction](SimpleWindow* window) { leave(window, closeAction); },
         .showCloseButton = false,
         .showBodyFrame = false},
        [=](FollowResultWindow* body) { body->setup(name, closeAction); });
}

void FollowResultWindow::setup(const std::string& name, const Action& closeAction) {
    name_->setText(name);
    okButton_->onClick.add([this, closeAction] { leave(Parent(), closeAction); });
    confirmBy(okButton_);
}

}
