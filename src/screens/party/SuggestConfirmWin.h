#pragma once
#include "core/ComponentEx.h"
#include "screens/party/Suggestion.h"

namespace engine {
class Animator;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Pages::Frame::PartyTop::SuggestConfirmWin {

// Asks whether the members keep what was suggested, and tells what that means for others. The back key refuses.
class Body : public ComponentEx {
public:
    using SeriesChange = PartyTop::SeriesChange;

    void setup(std::function<void()> onSubmit, std::function<void()> onCancel); // once, before it is shown
    void show(bool isView, bool isOtherEquipping, SeriesChange seriesChange);   // without a view it accepts at once
    engine::Stream<engine::Unit> hide(); // gives a value in each frame in which it has faded out

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> seriesChangeWarn_, warn_, otherOff_;
    engine::Ref<::UI::UIButtonEx> yesButton_, noButton_;
    engine::Ref<InputSystem::SystemButtonListener> backKey_;
};

}
