#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIImageEx;
namespace NumericText {
class Root;
}
}

namespace BattleUI {

// A time, with separators that blink.
class UITime : public ComponentEx {
public:
    void setCurrentTime(int64_t seconds) { time_ = seconds; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setTime(int64_t seconds);

    engine::Ref<UI::NumericText::Root> hour_, min_, sec_;
    std::vector<engine::Ref<UI::UIImageEx>> seps_;
    int64_t time_ = 0;
    float elapsedTime_ = 0;
};

}
