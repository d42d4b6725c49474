#include "screens/result/ResultScoreDetailWin.h"
#include "screens/result/Score.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::StageResult::SubPages::Multi {

COMPONENT(ResultScoreDetailWin)

using Sub::UI::SimpleWindow::SimpleWindow;

void ResultScoreDetailWin::fields(engine::Fields& f) {
    f("score_", score_);
    f("closeBtn_", closeBtn_);
}

SimpleWindow* ResultScoreDetailWin::create(Action closeCallback) {
    return SimpleWindow::create<ResultScoreDetailWin>(
        FramePageController::WindowRoot(), "ResultScoreDetailWin",
        {.size = engine::Vector2{676, 571},
         .backButtonCallback = SimpleWindow::closing(closeCallback),
         .showCloseButton = false},
        [closeCallback](ResultScoreDetailWin* body) { body->setup(closeCallback); });
}

void ResultScoreDetailWin::setup(const Action& closeCallback) {
    score_->setup();
    score_->countup();
    closeBtn_->onClick.add([this, closeCallback] { close(closeCallback); });
}

}
