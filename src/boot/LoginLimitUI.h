#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace engine {
class CanvasGroup;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace Title {

// Tells how many are before the player while the server is full. A tap asks again; the back key ends the game.
class LoginLimitUI : public ComponentEx {
public:
    void WaitCount(int64_t count);
    bool IsScreenLock() const { return isScreenLock_; } // takes no taps
    void IsScreenLock(bool lock);
    void TakesKeyAlways(bool on) { takesKeyAlways_ = on; } // the back key, which the loading mark holds otherwise
    void setTapAction(std::function<void()> act) { toTap_ = std::move(act); }
    void setStatusCount(int64_t online, int64_t limit);
    engine::Routine show();
    engine::Routine hide();
    engine::Routine play(float target); // fades to this alpha

    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIGraphicPointerInsideChecker> nextArea_;
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    engine::Ref<UI::UITextEx> waitLabel_, statusLabel_;
    engine::Ref<engine::RectTransform> infoRect_, infoLabelRect_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnListener_;
    InputSystem::FingerInput input_{false};
    std::function<void()> toTap_;
    std::string waitMsgFormat_;
    bool isScreenLock_ = false, isShow_ = false, takesKeyAlways_ = false;
};

}
