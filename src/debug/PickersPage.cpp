/*
 * Feeds three input widgets with sample choices and shows what they hold. A change of the switch
 * goes to the belt through a callback, while the wheel and the keypad are read anew in each update
 * and written to one label.
 */
#include "debug/PickersPage.h"
#include "ui/controls/CylindricalPicker.h"
#include "ui/controls/NumPad.h"
#include "ui/controls/SliceSwitch.h"
#include "ui/text/BeltTelop.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(PickersPage)

void PickersPage::fields(engine::Fields& f) {
    f("wheel_", wheel_);
    f("switch_", switch_);
    f("padRoot_", padRoot_);
    f("belt_", belt_);
    f("number_", number_);
}

void PickersPage::started() {
    std::vector<std::shared_ptr<Sub::UI::CylindricalPicker::TextInfo>> months;
    for (int month = 1; month <= 12; month++)
        months.push_back(std::make_shared<Sub::UI::CylindricalPicker::TextInfo>(month, std::to_string(month) + "月"));
    wheel_->reset(months, months[3]);
    const std::vector<std::string> looks{"なし", "低", "中", "高"};
    switch_->setup(looks, 2);
    // looks is a local of started(), so the callback keeps its own copy; Current() is an index
    // into it, 2 giving 中.
    switch_->onChanged = [this, looks] { belt_->showText("画質 " + looks[size_t(switch_->Current())]); };
    pad_ = Sub::UI::NumPad::create(padRoot_.get());
    belt_->showText("えらんでください");
}

void PickersPage::eachUpdate() {
    if (pad_) number_->setText(wheel_->Current()->Text + " / " + std::to_string(pad_->getInputNumber()));
}

}
