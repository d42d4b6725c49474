/*
 * Takes the first error that is reported, chooses a type and a message for it, halts the game
 * under a dialog and leads on to the scene "restart". onWWWError() classifies by the beginning of
 * the text and passes on to notify(), where isError_ keeps later reports out. Stopping the game
 * and leaving the dialog both wait until no critical section is open. The press ends in
 * transitionRestart(), which loads the scene.
 */
#include "app/RestartCaller.h"
#include "app/RegularGarbageCollector.h"
#include "app/RestartDialog.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/CriticalSection.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "engine/Report.h"
#include "engine/World.h"
#include "engine/machine/Device.h"

namespace Restart {

COMPONENT(Caller)

static engine::Stream<engine::Unit> outsideOfSections() {
    return engine::untilTrue([] { return !CriticalSection::IsInside(); });
}

void Caller::onWWWError(const std::string& url, const std::string& inError, int) {
    if (isError_) return;
    ErrorType type = getEmpiricalRuleError(inError);
    // These two types are shown as ErrorReason, whose message notify() completes with the code or
    // the raw text.
    if (type == ErrorType::None || type == ErrorType::SSL) type = ErrorType::ErrorReason;
    if (inError.starts_with("exception")) {
        type = ErrorType::Exception;
    } else if (inError.starts_with("503")) {
        // Tested before the general number below, so a 503 is treated as maintenance and does not
        // touch lastErrorCode_.
        type = ErrorType::ServerMaintenance;
    } else if (auto code = base::tryParse<int>(inError.substr(0, 3)); code && *code != 200) {
        // A text such as "404 Not Found" gives 404. Text without a leading number, or with 200,
        // keeps the type found so far.
        lastErrorCode_ = *code;
        type = ErrorType::ErrorStatus;
    }
    // Overrides each type chosen above, also when the code was already held before this report.
    if (lastErrorCode_ == INVALID_USER_ID_OR_PASSCORD || lastErrorCode_ == INVALID_USER_ID)
        type = ErrorType::InvalidAccount;
    std::string msg = getErrorMessage(type);
    // These two prefixes replace only the message; the type stays as chosen above.
    if (inError.starts_with("sheet exception")) msg = base::format(getErrorMessage(ErrorType::SheetException), url);
    if (inError.starts_with("booting exception")) msg = getErrorMessage(ErrorType::BootingException);
    notify(std::move(msg), inError, type);
}

void Caller::notify(std::string msg, const std::string& error, ErrorType errorType) {
    if (isError_) return;
    isError_ = true;
    // A known code is preferred as the inserted value; the raw error text stands in while
    // lastErrorCode_ is 0.
    if (errorType == ErrorType::ErrorReason || errorType == ErrorType::ErrorStatus ||
        errorType == ErrorType::InvalidAccount)
        msg = base::format(msg, lastErrorCode_ != 0 ? std::to_string(lastErrorCode_) : error);
    // Inside a section the stop may be some time away, so the dialog appears at once. Otherwise it
    // is made after the stop. The value is remembered because the section will have ended when the
    // subscriber runs, and the dialog must not be made twice.
    const bool isShown = CriticalSection::IsInside();
    if (isShown) showDialog(msg);
    outsideOfSections().bindTo(this).subscribe([=, this](engine::Unit) {
        engine::guarded("stopping the game after an error", [&] {
            ServiceLocator<ServiceLocatorRoot>::Instance()->pause();
            stopAll();
        });
        setEnabled(true);
        if (dialog_) dialog_->setEnabled(true);
        if (!isShown) showDialog(msg);
    });
}

void Caller::showDialog(const std::string& msg) {
    dialog_ = Dialog::make();
    dialog_->show(msg, [this] {
        // Answering false keeps the dialog up, and it asks again at its next drawing.
        if (CriticalSection::IsInside()) return false;
        engine::destroy(dialog_->object());
        transitionRestart();
        return true;
    });
}

void Caller::transitionRestart() {
    engine::frameEnd()
        .then([] { return engine::frameEnd(); })
        .then([] { return RegularGarbageCollector::unloadResources(); })
        .subscribe([self = engine::Ref<Caller>(this)](engine::Unit) {
            // The scene is loaded even if this component has gone meanwhile; only the notice to
            // onRestart_ depends on it.
            if (self) self->onRestart_.next({});
            engine::World::loadScene("restart");
        });
}

void Caller::appPause(bool paused) {
    const int64_t now = engine::device().now().unixSeconds();
    if (paused) {
        // The exchange below empties pausedAt_, so each pause is measured once and a resume
        // without a pause does nothing. Exactly 86400 seconds do not restart, 86401 do.
        pausedAt_ = now;
    } else if (auto since = std::exchange(pausedAt_, std::nullopt); since && now - *since > RESTART_TIME) {
        notifyForce("resume reset sec:" + std::to_string(now - *since));
    }
}

}
