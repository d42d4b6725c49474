/*
 * Keeps each registered button once, however often it is added, and tells whether one of them is
 * held down at present.
 */
#include "battle/hud/buttons/UIButtonCtrl.h"
#include "ui/controls/UIButtonEx.h"

namespace BattleUI {

void UIButtonCtrl::addActionButton(UI::UIButtonEx* button) {
    if (button && std::ranges::find(list_, engine::Ref<UI::UIButtonEx>(button)) == list_.end()) list_.push_back(button);
}
bool UIButtonCtrl::isHoldedAnyButton() const {
    return std::ranges::any_of(list_, [](const auto& button) { return button && button->IsHolded(); });
}

}
