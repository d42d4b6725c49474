/*
 * Yields true at once for a valid session, logs in with the noted id once a host was chosen, and
 * otherwise runs `process` before logging in.
 */
#include "app/LoginHostSelector.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "net/webapi/SessionKeeperBase.h"

namespace Boot {

engine::Stream<bool> LoginHostSelector::login() {
    auto self = std::static_pointer_cast<LoginHostSelector>(shared_from_this());
    return engine::Stream<bool>::create([self](Observer observer) {
        if (Configs::SessionKeeper()->IsValid()) {
            observer.yield(true);
        } else if (self->isHostSelected_) {
            // The qualified call matters: a virtual one would land in the override below, which
            // yields true without logging in.
            self->Login::login(observer, self->debugLoginId_);
        } else {
            self->process([self, observer](bool) { self->Login::login(observer, self->debugLoginId_); }, {},
                          AppInfo::IsRelease());
        }
        return engine::Subscription();
    });
}

void LoginHostSelector::login(Observer observer, const std::string& debugLoginId) {
    debugLoginId_ = debugLoginId;
    isHostSelected_ = true;
    observer.yield(true);
}

}
