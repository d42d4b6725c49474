#pragma once
#include "engine/Component.h"
#include <functional>

namespace BattleUI::Tutorial {

// The windows that explain the display.
class UITutorialCtrl : public engine::Component {
public:
    enum class Type : int { SPSkill, Skill, ChangeTarget, ChangeUnit, Supporter };

    static void create(std::function<void(UITutorialCtrl*)> callback);
    void addWindow(std::function<void()> callback, const std::vector<Type>&) { callback(); }
};

}
