#include "ui/pages/BackKeyChecker.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "sound/Player.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/windows/Snackbar.h"

namespace Common {

COMPONENT(BackKeyChecker)

using Service = ServiceLocator<BackKeyChecker>;

engine::Ref<BackKeyChecker> BackKeyChecker::Inst() { return Service::InstanceOrNull(); }

void BackKeyChecker::tellBackKeyProcIsDone() {
    if (auto checker = Inst()) checker->clear();
}

void BackKeyChecker::created() {
    // Whoever looks at the key for itself would take it.
    InputSystem::SystemButtonListener::onBackKeyCheckCB = tellBackKeyProcIsDone;
    if (Inst()) {
        Diagnostics::Error::warn("");
        Service::clear();
    }
    Service::set(this);
}

void BackKeyChecker::clear() {
    std::fill(std::begin(statCache_), std::end(statCache_), false);
    clearFCnt_ = 3;
}

void BackKeyChecker::eachUpdate() {
    if (statCache_[2]) {
        Snackbar::Root::show(Configs::getMessageStr("SYSTEM_MSG_SYS_BACKKEY_NO_ASSIGN"), false);
        ::Sound::Player::playSE("button_disable");
        return clear();
    }
    statCache_[2] = statCache_[1];
    statCache_[1] = statCache_[0];
    statCache_[0] = clearFCnt_ == 0 && InputSystem::SystemButtonChecker::IsEscapeKeyTapped();
    clearFCnt_ = std::max(0, clearFCnt_ - 1);
}

}
