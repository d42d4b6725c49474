#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}
namespace Sub::UI::CountdownTimer {
class Base;
}

// The line above all pages: clock, battery, the page's title, and what the operators have to say.
namespace Common::VexilHeader {

class BatteryView;
class OpeMsgBar;
class TitleBar;

class Root : public ComponentEx {
public:
    static engine::Ref<Root> Instance() { return instance_g; } // null in scenes without one

    engine::Reactive<bool> IsVisible; // as pages want it. A window that covers all hides it, too
    bool isOverBattle = false;        // there messages stand lower
    void setTitle(const std::string& title);
    std::string Title() const;

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void refresh(bool visible);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Sub::UI::CountdownTimer::Base> clock_;
    engine::Ref<BatteryView> batteryView_;
    engine::Ref<TitleBar> titleBar_;
    engine::Ref<OpeMsgBar> opeMsgBar_;
    bool isDraw_ = false;
    static inline engine::Ref<Root> instance_g;
};

}
