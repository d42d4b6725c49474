#pragma once
#include "engine/Ref.h"
#include <vector>

namespace UI {
class UIButtonEx;
}

namespace BattleUI {

// All buttons of the display that act in the battle.
class UIButtonCtrl {
public:
    void addActionButton(UI::UIButtonEx* button);
    bool isHoldedAnyButton() const;
    void onRemove() { list_.clear(); }

private:
    std::vector<engine::Ref<UI::UIButtonEx>> list_;
};

}
