/*
 * Puts an on/off value on top of a plain button, with a view and a sound for either side and a
 * callback for changes.
 */
#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIButtonEx;
}

namespace Common::UI {

// A button that is on or off.
class TwoStateBtn : public ComponentEx {
public:
    void setup(bool state, std::function<void(bool isOn)> onChanged);
    void setVal(bool val, bool callOnChanged, bool playSE); // a change is always told
    void refreshVis();
    bool Current() const { return current_; }
    bool interactable() const;
    void interactable(bool on);

    void fields(engine::Fields& f) override;

private:
    ::UI::UIButtonEx* button() const;

    // Either may be unset; refreshVis then leaves it out.
    engine::Ref<engine::Object> viewOn_, viewOff_;
    std::string seOn_ = "button_switch_on", seOff_ = "button_switch_off";
    bool current_ = false;
    std::function<void(bool)> onChanged_;
};

}
