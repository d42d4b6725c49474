#pragma once
#include "core/ComponentEx.h"

namespace Sub::UI {
class BeltTelop;
class NumPad;
namespace CylindricalPicker {
class SimpleText;
}
namespace SliceSwitch {
class Simple;
}
}
namespace UI {
class UITextEx;
}

namespace Debug {

// A wheel, a fan of options, a keypad and a belt that tells what they say.
class PickersPage : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Sub::UI::CylindricalPicker::SimpleText> wheel_;
    engine::Ref<Sub::UI::SliceSwitch::Simple> switch_;
    engine::Ref<engine::RectTransform> padRoot_;
    engine::Ref<Sub::UI::BeltTelop> belt_;
    engine::Ref<::UI::UITextEx> number_;
    engine::Ref<Sub::UI::NumPad> pad_;
};

}
