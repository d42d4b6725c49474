#pragma once
#include "engine/Component.h"
#include <functional>

namespace engine {
class RectTransform;
}

namespace BattleUI {

// Points out a part of the display.
class UIAttention : public engine::Component {
public:
    enum class Type : int { None, SPSkill, ArmSkill, LegSkill, Combat, Reserve1, Reserve2, Supporter };

    static void create(std::function<void(UIAttention*)> callback, engine::RectTransform* rootNode);
    void attention(Type) {}
    void inattention() {}
    void showText(const std::string&) {}
    void stopText() {}
    void setActiveText(bool) {}
};

}
