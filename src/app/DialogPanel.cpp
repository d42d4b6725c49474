#include "app/DialogPanel.h"
#include "engine/Fields.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include <cmath>

using engine::Gui, engine::Input, engine::Key;

void DialogPanel::fields(engine::Fields& f) {
    f("panelColour", panelColour_);
    f("edgeColour", edgeColour_);
    f("buttonColour", buttonColour_);
    f("textColour", textColour_);
    f("accentColour", accentColour_);
    f("buttonNormalRect_", buttonNormalRect_);
    f("backGraund_", backGraund_);
}

void DialogPanel::created() {
    skin_ = std::make_shared<engine::GuiSkin>();
    skin_->box.background = {0, 0, 0, 0};
    skin_->box.colour = skin_->label.colour = textColour_;
    skin_->box.alignment = 4;
    skin_->box.fontSize = 28;
    skin_->box.bold = skin_->label.bold = true;
    skin_->box.padding = 24;
    skin_->box.wordWrap = true;
    skin_->button.background = buttonColour_;
    skin_->button.pressed = edgeColour_;
    skin_->label.alignment = 4;
    skin_->label.fontSize = 30;
}

void DialogPanel::step() {
    const auto grown = [&](float side, float full) { return std::clamp(std::floor(bgratio_) * side, 0.0f, full); };
    switch (nowmode_) {
    case NowMode::INITIALIZE:
        bgratio_ = 1;
        resize(BG_HORIZONTAL_OR, BG_VERTICAL_OR);
        nowmode_ = NowMode::APPEAR;
        break;
    case NowMode::APPEAR:
    case NowMode::ERASE:
        bgratio_ += nowmode_ == NowMode::APPEAR ? growth_ : -growth_;
        resize(grown(BG_HORIZONTAL_OR, backGraund_.width), grown(BG_VERTICAL_OR, backGraund_.height));
        if (nowmode_ == NowMode::ERASE && std::floor(bgratio_) * BG_HORIZONTAL_OR <= 49) nowmode_ = NowMode::RESET;
        if (nowmode_ == NowMode::APPEAR && backGroundSize_.width >= openWidth_) nowmode_ = NowMode::NORMAL;
        break;
    case NowMode::NORMAL:
        resize(backGraund_.width, backGraund_.height);
        if (isValid_ && (Input::keyDown(Key::Return) || Input::keyDown(Key::KeypadEnter))) nowmode_ = NowMode::ERASE;
        break;
    case NowMode::RESET: break;
    }
}

void DialogPanel::resize(float width, float height) {
    backGroundSize_ = {0, 0, width, height};
    const float x = float(engine::Screen::width() / 2), y = float(engine::Screen::height() / 2);
    backGroundPosition_ = {x - width / 2, y - height / 2, width, height};
}

void DialogPanel::draw(int baseSize) {
    const int width = engine::Screen::width(), height = engine::Screen::height();
    const float scale = float(std::min(width, height)) / float(baseSize);
    Gui::setSkin(skin_);
    Gui::setMatrix({});
    Gui::scaleAbout({scale, scale}, {float(width / 2), float(height / 2)});
    drawPanel(true);
    drawPanel(false); // a second coat, which covers what shines through
}

// All windows have the first and the last corner cut off.
static void plate(const engine::Rect& place, engine::Colour colour) {
    constexpr int Cut = 22, Step = 2;
    Gui::fill({place.x, place.y + Cut, place.width, place.height - 2 * Cut}, colour);
    for (int y = 0; y < Cut; y += Step) {
        const float lack = float(Cut - y), bottom = place.y + place.height - float(y + Step);
        Gui::fill({place.x + lack, place.y + float(y), place.width - lack, Step}, colour);
        Gui::fill({place.x, bottom, place.width - lack, Step}, colour);
    }
}

void DialogPanel::drawPanel(bool isFront) {
    const engine::Rect& panel = backGroundPosition_;
    plate({panel.x - 2, panel.y - 2, panel.width + 4, panel.height + 4}, edgeColour_);
    plate(panel, panelColour_);
    Gui::beginGroup(panel);
    Gui::box(backGroundSize_);
    if (nowmode_ == NowMode::NORMAL) {
        Gui::label({0, 0, panel.width, buttonNormalRect_.y}, message_, Gui::skin().style("Box"));
        if (Gui::button(buttonNormalRect_, "") && isFront) nowmode_ = NowMode::ERASE;
        const engine::Rect& button = buttonNormalRect_;
        Gui::fill({button.x, button.y + button.height - 5, button.width, 5}, edgeColour_);
        Gui::label(buttonNormalRect_, "OK");
    }
    Gui::fill({24, 0, panel.width - 24, 4}, accentColour_);
    Gui::endGroup();
}
