#include "app/GameRestarterDialog.h"
#include "app/Configs.h"
#include "engine/Object.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Screen.h"
#include "ui/windows/WebViewManager.h"

using engine::Gui;
using engine::Unit;

COMPONENT(GameRestarterDialog)

engine::Ref<GameRestarterDialog> GameRestarterDialog::make() {
    auto source = engine::Resources::load<engine::Object>("ErrorDialog/ErrorRestartGameDialog");
    engine::Object* dialog = engine::instantiate(source);
    dialog->keepOverScenes(); // else a scene that ends with it would leave the game standing still
    return dialog->get<GameRestarterDialog>();
}

void GameRestarterDialog::show(std::string msg, Picture bgTexture, std::function<void()> callback) {
    message_ = std::move(msg);
    callback_ = std::move(callback);
    isValid_ = true;
    bgTexture_ = std::move(bgTexture);
}

engine::Stream<Unit> GameRestarterDialog::create(std::string msg, Picture tex) {
    if (IsValid) return engine::unit();
    auto dialog = make();
    return engine::Stream<Unit>::create([=](engine::Observer<Unit> observer) {
        dialog->show(msg, tex, [=] {
            engine::destroyNow(dialog->object()); // the next message must find no dialog
            observer.yield({});
        });
        return engine::Subscription();
    });
}

void GameRestarterDialog::created() {
    DialogPanel::created();
    IsValid = true;
    calm_ = engine::Pace::takeTime();
    WebView::Manager::setVisibility(false); // it lies in front of everything
}

void GameRestarterDialog::destroyed() {
    bgTexture_ = nullptr;
    calm_ = nullptr;
    IsValid = false;
    WebView::Manager::setVisibility(true);
}

void GameRestarterDialog::appPause(bool paused) {
    if (!paused && isValid_) close();
}

void GameRestarterDialog::close() {
    isValid_ = false;
    if (auto callback = std::exchange(callback_, nullptr)) callback();
}

void GameRestarterDialog::eachUpdate() {
    isInitialize_ = true;
    step();
}

void GameRestarterDialog::immediateGui() {
    if (!isInitialize_) return;
    const engine::Vector2 screen = engine::Screen::size();
    Gui::setDepth(-500); // in front of everything
    // Beside it the game would be seen, when the window has got another shape.
    if (bgTexture_) Gui::texture({0, 0, screen.x, screen.y}, bgTexture_, Gui::Scale::Crop, false);
    if (!isValid_ || !callback_) return;
    draw(Configs::BaseScreenHeight());
    if (IsClosed()) close();
}
