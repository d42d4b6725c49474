#pragma once
#include "battle/control/MouseCtrl.h"
#include "engine/Component.h"

namespace UI {
class UIButtonEx;
}

namespace BattleUI {

// Lets the second finger press a button while the first one steers.
class AddMultiTouchButtonEvent : public engine::Component {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void onMultiTouch(engine::PointerEvent& event, bool isHit, engine::TouchPhase phase);

    engine::Ref<UI::UIButtonEx> btn_; // null: the one beside it
    bool isInitialize_ = false, isDown_ = false, preHover_ = false;
};

}
