/*
 * Keeps the first exception that the log passes on and draws it as a scrolling text area in each
 * GUI pass from then on.
 */
#include "debug/ExceptionWindow.h"
#include "engine/machine/LogLines.h"

COMPONENT(Sub::ExceptionWindow)

namespace Sub {

using engine::Gui;

void ExceptionWindow::enabled() {
    lines_ = engine::logLines().subscribe([this](const base::LogLine& line) { handleLog(line); });
}

void ExceptionWindow::handleLog(const base::LogLine& line) {
    // Once text_ is filled, later exceptions are dropped.
    if (line.type != base::LogType::Exception || !text_.empty()) return;
    auto breaks =
        std::count(line.text.begin(), line.text.end(), '\n') + std::count(line.stack.begin(), line.stack.end(), '\n');
    // Fifteen pixels a line: 20 breaks give 20 * 15 + 100 = 400.
    scrollViewHeight_ = static_cast<float>(breaks * 15 + 100);
    text_ = "\nCondition : " + line.text + "\nStackTrace : " + line.stack + "Type : Exception";
}

void ExceptionWindow::immediateGui() {
    if (text_.empty()) return;
    scrollViewVector_ = Gui::beginScrollView({20, 20, 656, 480}, scrollViewVector_, {0, 0, 640, scrollViewHeight_});
    engine::GuiStyle style = Gui::skin().textArea;
    style.fontSize = 10; // lines of 15 pixels
    Gui::textArea({0, 0, 640, scrollViewHeight_}, text_, 0, &style);
    Gui::endScrollView();
}

}
