#pragma once
#include "core/ComponentEx.h"

namespace Sub::UI::CountdownTimer {
class Simple;
}
namespace UI {
class StoryTextPlayer;
class UIButtonEx;
class UITextEx;
}
namespace UI::NumericText {
class CountUpFx;
}

namespace Debug {

// Numbers that count, time that runs out, lines that break well and a message that writes itself.
class TextsPage : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> report_;
    engine::Ref<::UI::NumericText::CountUpFx> number_;
    engine::Ref<engine::Object> timers_; // inactive until there is a clock
    std::vector<engine::Ref<Sub::UI::CountdownTimer::Simple>> timer_;
    engine::Ref<::UI::StoryTextPlayer> message_;
    engine::Ref<::UI::UIButtonEx> count_, goOn_, all_;
};

}
