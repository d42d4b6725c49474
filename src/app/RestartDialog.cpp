/*
 * Shows a message and, after the press, keeps asking the callback whether the dialog may go.
 * isValid_ decides whether anything is drawn.
 */
#include "app/RestartDialog.h"
#include "app/Configs.h"
#include "engine/Object.h"
#include "engine/files/Bundle.h"

namespace Restart {

COMPONENT(Dialog)

engine::Ref<Dialog> Dialog::make() {
    return engine::instantiate(engine::Resources::load<engine::Object>("ErrorDialog/RestartDialog"))->get<Dialog>();
}

void Dialog::show(std::string msg, std::function<bool()> callback) {
    message_ = std::move(msg);
    callback_ = std::move(callback);
    isValid_ = true;
}

void Dialog::immediateGui() {
    if (!isValid_ || !callback_) return;
    engine::Gui::setDepth(-500); // in front of everything
    // Other GUI events arrive here too. Stepping and asking only while drawing keeps them from
    // advancing the dialog.
    const bool isDrawing = engine::Gui::event().kind == engine::GuiEventKind::Draw;
    if (isDrawing) step();
    draw(Configs::BaseScreenHeight());
    if (isDrawing && IsClosed()) isValid_ = !callback_();
}

void Dialog::appPause(bool paused) {
    if (!paused && std::exchange(isValid_, false) && callback_) callback_();
}

}
