#pragma once
#include "screens/home/menu/MenuBase.h"

namespace InputSystem {
class SystemButtonListener;
}

namespace Pages::Frame::HomeTop::Menu {

// What the player can do with the character who is being dressed.
class DressMenu : public MenuBase {
public:
    struct Handlers {
        std::function<void()> end, present, costume, scenario, chara;
    };
    void setup(Root* parent, Handlers handlers);
    void update(float dt) override;
    void onVisChanged() override { refreshBtnTuto(); }
    void refreshBtnTuto();
    void fields(engine::Fields& f) override;

private:
    void followLesson();

    engine::Ref<::UI::UIButtonEx> beckBtn_, presentBtn_, dressBtn_, scenarioBtn_, changeBtn_;
    engine::Ref<InputSystem::SystemButtonListener> sbLstnr_;
    std::function<void()> onTappedEnd_;
};

}
