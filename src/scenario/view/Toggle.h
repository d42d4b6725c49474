#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIButtonEx;
}

namespace Scenario {

// A button that is on or off, with a picture for each.
class Toggle : public ComponentEx {
public:
    using OnChange = std::function<void(bool isOn)>;

    bool IsOn() const { return isOn_; }
    void IsOn(bool isOn) { onSwitch(isOn); }
    void onSwitch(bool isOn); // tells also when it is so already
    void onValueChange(OnChange callback);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIButtonEx> button_;
    engine::Ref<engine::Object> onObj_, offObj_;
    bool isOn_ = false;
    OnChange onChange_;
};

}
