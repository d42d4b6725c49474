/*
 * Collects errors from the log and draws them in a draggable window. started() subscribes,
 * handleLog filters, print joins the kept entries into one text, and immediateGui draws it while
 * showWindow is set. The last position is shared by all windows through a static.
 */
#include "debug/LogWindow.h"
#include "engine/Fields.h"
#include "engine/machine/LogLines.h"

COMPONENT(Diagnostics::LogWindow)

namespace Diagnostics {

using engine::Gui;

engine::Vector2 LogWindow::lastPosition_g{16, 16};

void LogWindow::created() { windowRect.x = lastPosition_g.x, windowRect.y = lastPosition_g.y; }

void LogWindow::started() {
    // One entry per font height: 400 / 10 gives 40 with the defaults.
    logRotateSize_ = static_cast<size_t>(windowRect.height / fontSize);
    lines_ = engine::logLines().subscribe([this](const base::LogLine& line) { handleLog(line); });
}

void LogWindow::handleLog(const base::LogLine& line) {
    if (line.type < base::LogType::Error) return;
    if (!line.text.empty()) print(line.text);
    if (!line.stack.empty()) print(line.stack);
}

void LogWindow::print(const std::string& text) {
    // Checked before the push, so the queue holds up to logRotateSize_ + 1 entries, 41 with the
    // defaults.
    if (messageQueue_.size() > logRotateSize_) messageQueue_.pop_front();
    messageQueue_.push_back(text);
    logMessage_.clear();
    for (auto& line : messageQueue_) logMessage_ += line + "\r\n";
    // Scrolls only when there are more entries than fit, with the defaults from the 41st on.
    if (static_cast<float>(messageQueue_.size()) <= windowRect.height / fontSize) return;
    engine::GuiStyle* style = (skin ? *skin : Gui::skin()).style(skinName);
    if (style) scrollPosition.y = style->heightOf(logMessage_, windowRect.height) - windowRect.height + fontSize;
}

void LogWindow::immediateGui() {
    if (!showWindow) return;
    Gui::setSkin(skin);
    windowRect = Gui::window(0, windowRect, [this](int id) { onDraw(id); }, titleName);
    lastPosition_g = windowRect.min();
}

void LogWindow::onDraw(int) {
    Gui::setSkin(skin);
    scrollPosition =
        Gui::beginScrollView(scrollPosition, {Gui::maxHeight(windowRect.height), Gui::expandHeight(false)});
    Gui::textArea(logMessage_, {Gui::expandHeight(true)});
    Gui::endScrollView();
    Gui::dragWindow();
}

void LogWindow::fields(engine::Fields& f) {
    f("showWindow", showWindow);
    f("windowRect", windowRect);
    f("fontSize", fontSize);
    f("titleName", titleName);
    f("skinName", skinName);
}

}
