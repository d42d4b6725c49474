/*
 * Compares the pen's state with a cached one in each update and, on a change, hands the input to
 * the mouse's module or back to the touch module.
 */
#include "ui/input/PenSupportModuleSwitcher.h"
#include "app/OptionParameters.h"
#include "core/Singleton.h"
#include "engine/machine/Input.h"
#include "platform/AppCoreInfo.h"
#include "ui/input/FingerInput.h"

namespace InputSystem {

COMPONENT(PenSupportModuleSwitcher)

static bool isPen() { return Hvc::AppCoreInfo::isSPenActive(); }

bool PenSupportModuleSwitcher::IsPenOrMouse() {
    return isPen() ||
           (Singleton<Config::OptionParameters>::Instance()->IsEnableMouseMode && engine::Input::mousePresent());
}

void PenSupportModuleSwitcher::started() {
    mouse_ = get<StandaloneInputModuleEx>();
    touch_ = get<TouchInputModuleEx>();
}

void PenSupportModuleSwitcher::eachUpdate() {
    // The cache flips only past this check, so no change is marked as done while a module is
    // absent.
    if (isPen() == isPenCache_ || !mouse_ || !touch_) return;
    isPenCache_ = !isPenCache_;
    if (isPenCache_) Statics::forceResetUIPointerExitAndEnter();
    mouse_->forcedActive = isPenCache_;
    touch_->setEnabled(!isPenCache_);
}

}
