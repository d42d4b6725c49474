#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIImageEx;
}

namespace Scenario {

// The marks at the end of a text: that a tap leads on, or how soon it goes on by itself. All of them may be missing.
struct NextIcons {
    engine::Ref<engine::Object> nextIconObj_, autoIconObj_;
    engine::Ref<UI::UIImageEx> autoIcon_; // fills up

    void reset();
    void setNextIconActive(bool active);
    void setAutoIconActive(bool active);
    void setAutoIconProgress(float rate);
    void show(bool isShown, bool isAuto) {
        setAutoIconActive(isShown && isAuto), setNextIconActive(isShown && !isAuto);
    }
    void fields(engine::Fields& f);
};

class ProgressIcon : public ComponentEx, public NextIcons {
public:
    void fields(engine::Fields& f) override { NextIcons::fields(f); }
};

}
