/*
 * Tries dialogs and windows from a row of buttons and keeps a short log of how each was answered
 * or closed. The handlers are attached once in started and report through tell, which rewrites the
 * whole log text. The number of open windows is shown anew at each update.
 */
#include "debug/WindowsPage.h"
#include "engine/Time.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "ui/windows/SimpleDialog.h"

namespace Debug {

COMPONENT(WindowsPage)

using Sub::UI::SimpleWindow::BodyBase;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

void WindowsPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("count_", count_);
    f("ask_", ask_);
    f("message_", message_);
    f("two_", two_);
    f("broken_", broken_);
    f("behind_", behind_);
    f("time_", time_);
}

void WindowsPage::tell(const std::string& what) {
    lines_.push_back(what);
    // Keeps the last eight lines: a ninth pushes out the oldest.
    if (lines_.size() > 8) lines_.erase(lines_.begin());
    std::string all;
    for (const std::string& line : lines_) all += line + "\n";
    report_->setText(all);
}

void WindowsPage::started() {
    ask_->onClick.add([this] {
        SimpleDialog::ask({"この装備を売却しますか？", "売却", rectTransform()})
            .bindTo(*this)
            .subscribe([this](bool isYes) { tell(isYes ? "answer yes" : "answer no"); });
    });
    // Handlers below take this lambda by value, as the local is gone once started returns.
    auto message = [this](const std::string& name) {
        auto close = [this, name](SimpleDialog* dialog) {
            // The line is written from close's own callback, not at the press.
            dialog->close([this, name] { tell(name + " closed"); });
            return false;
        };
        SimpleDialog::createOk(rectTransform(), "", name + "\n受け取りました。", close, close);
    };
    message_->onClick.add([message] { message("first"); });
    two_->onClick.add([message] {
        message("older");
        message("newer");
    });
    broken_->onClick.add([this] {
        // The body's name is a wrong one on purpose, to see whether such a window still reports
        // its end.
        auto* window = SimpleWindow::create<BodyBase>(rectTransform(), "NoSuchBody", {});
        engine::onDestroyed(*window).subscribe([this](auto) { tell("broken closed"); });
    });
    behind_->onClick.add([this] { tell("behind " + std::to_string(++presses_)); });
    // Switches between stopped and normal: 1 becomes 0, and 0 becomes 1.
    time_->onClick.add([] { engine::Time::setTimeScale(engine::Time::timeScale() > 0 ? 0 : 1); });
}

void WindowsPage::eachUpdate() { count_->setText("windows " + std::to_string(SimpleWindow::WindowCount())); }

}
