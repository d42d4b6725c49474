#pragma once
#include "core/ComponentEx.h"

namespace InputSystem {

// The device's back key, Escape here, as a signal that lasts one frame. Holding it doesn't repeat it, and while a
// finger or the mouse presses something it doesn't count.
class SystemButtonChecker : public ComponentEx {
public:
    static constexpr int UpdateOrder = -900; // before those who listen
    static bool IsEscapeKeyTapped();
    void eachLateUpdate() override;

private:
    bool isEscapeKeyTapped_ = false, isEscapeKeyDown_ = false;
};

// The back key acts on one thing at a time: the frontmost window, whatever covers the screen, or else the screen
// itself. Each of them has a listener. The newest of the highest level may take the key, shortly after another one has
// gone.
class SystemButtonListener : public ComponentEx {
public:
    enum class Priority : int16_t { Frontmost = 0, Normal = 1, High = 100 };

    static SystemButtonListener* create(engine::Transform* parent, Priority priority, float marginSeconds);

    // Whether this one takes the key now. A stealthy look doesn't tell others that somebody listens.
    bool IsEscapeKeyTapped(bool stealthCheck);
    bool IsConfirmKeyTapped() const; // Return or Enter, where the back key would be taken, too
    bool IsNextKeyTapped() const;    // the same with Space: what leads on where a tap anywhere does
    // Return, Enter or Space, while a tap in the middle of the screen would be one on `area`.
    static bool isNextKeyTapped(const engine::Object& area);
    bool IsFocused() const;
    bool IsControllableNow() const;

    bool IsControlDisabled() const { return isControlDisabled_; } // keeps the focus from those below
    void setControlDisabled(bool disabled) { isControlDisabled_ = disabled; }
    bool IsForceDisabled() const { return isForceDisabled_; } // out of the stack
    void setForceDisabled(bool disabled);
    void setPriority(Priority priority);
    void setControllableMarginTimeLength(float seconds) { deforcusedMarginTimeLength_ = seconds; }

    static std::function<void()> onBackKeyCheckCB;

    void created() override;
    void eachLateUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    float deforcusedMarginTimeLength_ = 0.1f;
    Priority priority_ = Priority::Normal;
    bool isControlDisabled_ = false, isForceDisabled_ = false, isAwaken_ = false;
};
ENUM_NAMES(SystemButtonListener::Priority, {"Frontmost", 0}, {"Normal", 1}, {"High", 100})

}
