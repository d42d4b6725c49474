#include "app/GameRestarterDialog.h"
#include "app/Configs.h"
#include "engine/Bundle.h"
#include "engine/Object.h"
#include "engine/Screen.h"
#include "platform/WebViewManager.h"
#include <cmath>

using engine::Gui;
using engine::Rect;
using engine::Unit;

COMPONENT(GameRestarterDialog)

engine::Ref<GameRestarterDialog> GameRestarterDialog::make() {
    auto source = engine::Resources::load<engine::Object>("ErrorDialog/ErrorRestartGameDialog");
    return engine::instantiate(source)->get<GameRestarterDialog>();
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
    IsValid = true;
    WebView::Manager::setVisibility(false); // it lies in front of everything
    skin_ = std::make_shared<engine::GuiSkin>();
    skin_->box.background = panelColour_;
    skin_->box.colour = skin_->label.colour = textColour_;
    skin_->box.alignment = 1; // the upper middle
    skin_->box.fontSize = 26;
    skin_->box.padding = 24;
    skin_->box.wordWrap = true;
    skin_->button.background = buttonColour_;
    skin_->button.hover = skin_->button.pressed = edgeColour_;
    skin_->label.alignment = 4;
    skin_->label.fontSize = 30;
}

void GameRestarterDialog::destroyed() {
    bgTexture_ = nullptr;
    IsValid = false;
    WebView::Manager::setVisibility(true);
}

void GameRestarterDialog::fields(engine::Fields& f) {
    f("panelColour", panelColour_);
    f("edgeColour", edgeColour_);
    f("buttonColour", buttonColour_);
    f("textColour", textColour_);
    f("buttonNormalY", buttonNormalY);
    f("buttonNormalRect_", buttonNormalRect_);
    f("backGraund_", backGraund_);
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
    const auto grown = [&](float side, float full) { return std::clamp(std::floor(bgratio_) * side, 0.0f, full); };
    switch (nowmode_) {
    case NowMode::INITIALIZE:
        bgratio_ = 1;
        resize(BG_HORIZONTAL_OR, BG_VERTICAL_OR);
        nowmode_ = NowMode::APPEAR;
        break;
    case NowMode::APPEAR:
    case NowMode::ERASE:
        bgratio_ += nowmode_ == NowMode::APPEAR ? 2.5f : -2.5f;
        resize(grown(BG_HORIZONTAL_OR, backGraund_.width), grown(BG_VERTICAL_OR, backGraund_.height));
        if (nowmode_ == NowMode::ERASE && std::floor(bgratio_) * BG_HORIZONTAL_OR <= 49) nowmode_ = NowMode::RESET;
        if (nowmode_ == NowMode::APPEAR && backGroundSize_.width >= backGraund_.width) nowmode_ = NowMode::NORMAL;
        break;
    case NowMode::NORMAL: resize(backGraund_.width, backGraund_.height); break;
    case NowMode::RESET: break;
    }
}

void GameRestarterDialog::resize(float width, float height) {
    backGroundSize_ = {0, 0, width, height};
    const float x = float(engine::Screen::width() / 2), y = float(engine::Screen::height() / 2);
    backGroundPosition_ = {x - width / 2, y - height / 2, width, height};
}

void GameRestarterDialog::immediateGui() {
    if (!isInitialize_) return;
    const int width = engine::Screen::width(), height = engine::Screen::height();
    Gui::setDepth(-500); // in front of everything
    if (bgTexture_) Gui::texture({0, 0, float(width), float(height)}, bgTexture_, Gui::Scale::Fit, false);
    if (!isValid_ || !callback_) return;
    buttonNormalRect_.y = buttonNormalY;
    const float scale = float(std::min(width, height)) / float(Configs::BaseScreenHeight());
    Gui::setSkin(skin_);
    Gui::setMatrix({});
    Gui::scaleAbout({scale, scale}, {float(width / 2), float(height / 2)});
    drawPanel(true);
    if (isValid_) drawPanel(false); // a second coat, which covers what shines through
}

void GameRestarterDialog::drawPanel(bool isFront) {
    const engine::Rect& panel = backGroundPosition_;
    Gui::fill({panel.x - 2, panel.y - 2, panel.width + 4, panel.height + 4}, edgeColour_);
    Gui::beginGroup(panel);
    Gui::box(backGroundSize_);
    if (nowmode_ == NowMode::NORMAL) {
        Gui::label(isFront ? backGraund_ : backGroundSize_, message_, Gui::skin().style("Box"));
        if (Gui::button(buttonNormalRect_, "") && isFront) nowmode_ = NowMode::ERASE;
        Gui::label(buttonNormalRect_, "OK");
    }
    Gui::endGroup();
    if (nowmode_ == NowMode::RESET && isFront) close();
}
