#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}

namespace Pages::Frame::StageResult::SubPages {

// What the battle's points consist of. They count up, and the sum flashes when it has come.
class Score : public ComponentEx {
public:
    void setup();
    void countup();
    void fields(engine::Fields& f) override;

private:
    using Number = engine::Ref<::UI::NumericText::CountUpFx>;
    engine::Routine playEffect();

    Number attack_, support_;
    engine::Ref<::UI::UITextEx> time_;
    Number timeBonus_, hpBonus_, total_;
    engine::Ref<engine::Animator> countUpAnim_; // may be missing
    engine::Run playEffectCor_;
};

}
