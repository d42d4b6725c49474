/*
 * Opens a small window with two ways out: one only closes it, the other closes it and goes on to
 * the laboratory page. create passes the caller's onLab through to setup, which wires both
 * buttons.
 */
#include "screens/quest/GearOverWin.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::QuestTop::SubPages::GearOverWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("toLabBtn_", toLabBtn_);
    f("okBtn_", okBtn_);
}

void Body::create(engine::RectTransform* parent, std::function<void()> onLab) {
    SimpleWindow::create<Body>(parent ? parent : FramePageController::WindowRoot(), "GearOverWindow",
                               {.size = engine::Vector2(678, 650),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [onLab](Body* body) { body->setup(onLab); });
}

void Body::setup(const std::function<void()>& onLab) {
    // The order matters to callers: close, then onLab, then the change of page. The check is
    // needed because onLab is empty by default, and calling an empty std::function throws.
    toLabBtn_->onClick.add([this, onLab] {
        close();
        if (onLab) onLab();
        FramePageController::transLabPage();
    });
    okBtn_->onClick.add([this] { close(); });
    confirmBy(okBtn_);
}

}
