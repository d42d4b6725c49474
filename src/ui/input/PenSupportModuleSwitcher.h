#pragma once
#include "core/ComponentEx.h"
#include "ui/input/EventSystemEx.h"

namespace InputSystem {

// Beside an event system: a pen comes as the mouse, so the mouse's module takes over while one is in use. Between mouse
// and fingers the event system chooses by itself.
class PenSupportModuleSwitcher : public ComponentEx {
public:
    static constexpr int UpdateOrder = -950;
    static bool IsPenOrMouse();
    void started() override;
    void eachUpdate() override;

private:
    engine::Ref<StandaloneInputModuleEx> mouse_;
    engine::Ref<TouchInputModuleEx> touch_;
    bool isPenCache_ = false;
};

}
