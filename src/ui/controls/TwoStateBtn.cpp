/*
 * Flips a kept on/off value with each click on the button of the same object and shows the view
 * that belongs to it; setup has to come first, as it sets the starting value and hooks up the
 * click, and setVal then serves clicks and callers alike.
 */
#include "ui/controls/TwoStateBtn.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::UI {

COMPONENT(TwoStateBtn)

void TwoStateBtn::fields(engine::Fields& f) {
    f("viewOn_", viewOn_);
    f("viewOff_", viewOff_);
    f("seOn_", seOn_);
    f("seOff_", seOff_);
}

::UI::UIButtonEx* TwoStateBtn::button() const { return get<::UI::UIButtonEx>(); }
bool TwoStateBtn::interactable() const { return button()->interactableFlag(); }
void TwoStateBtn::interactable(bool on) { button()->setInteractable(on); }

void TwoStateBtn::setup(bool state, std::function<void(bool isOn)> onChanged) {
    current_ = state;
    onChanged_ = std::move(onChanged);
    button()->onClick.removeAll();
    button()->onClick.add([this] { setVal(!current_, false, true); });
    refreshVis();
}

void TwoStateBtn::setVal(bool val, bool, bool playSE) {
    if (val == current_) return;
    current_ = val;
    refreshVis();
    if (playSE) Sound::Player::playSE(val ? seOn_ : seOff_);
    // Called through a copy, so that a callback may call setup, which replaces onChanged_.
    if (auto told = onChanged_) told(val);
}

void TwoStateBtn::refreshVis() {
    if (viewOn_) viewOn_->setActive(current_);
    if (viewOff_) viewOff_->setActive(!current_);
}

}
