#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>

namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

namespace BattleUI {

// Frames one button of the display, locks all others, and says what to do: for lessons.
class UIAttention : public ComponentEx {
public:
    enum class Type : int { None, SPSkill, ArmSkill, LegSkill, Combat, Reserve1, Reserve2, Supporter };

    // Below the display's messages where no parent is given. Calls back with null where nobody has it.
    static void create(std::function<void(UIAttention*)> callback, engine::RectTransform* rootNode);
    void attention(Type type);
    void inattention(); // all can be used again
    void showText(const std::string& text);
    void stopText();
    void setActiveText(bool isActive);

    void eachUpdate() override { follow(); }
    void fields(engine::Fields& f) override;

private:
    void frame(engine::RectTransform* rect);
    void follow();

    engine::Ref<engine::RectTransform> root_, framed_;
    engine::Ref<engine::Animator> anim_, textAnim_;
    engine::Ref<UI::UITextEx> text_;
};

}
