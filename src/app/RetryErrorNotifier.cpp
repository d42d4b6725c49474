/*
 * Stops the game under a dialog when a request or a download fails, and lets the caller try again
 * after the press. started() gives the web client and the loader one handler, which returns the
 * routine onError(). That routine opens the dialog and waits on the static flag
 * GameRestarterDialog::IsValid. Since the flag is shared, several failing requests wait for the
 * same dialog. The state machine holds the services paused until onClick() signals it.
 */
#include "app/RetryErrorNotifier.h"
#include "app/GameRestarterDialog.h"
#include "assets/Loader.h"
#include "base/Format.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "net/webapi/Client.h"
#include "tables/ErrorMessageTableAccessor.h"
#include "ui/CapturerFrameBuffer.h"

using StateMachineBase::FSMBase;

COMPONENT(RetryErrorNotifier)

void RetryErrorNotifier::started() {
    state_ = std::make_unique<FSMBase>();
    auto onTrouble = [this](bool isDisconnect, std::optional<std::string> msg) { return onError(isDisconnect, msg); };
    ServiceLocator<WebApi::Client>::Instance()->setDisconnectNotifer(onTrouble);
    ServiceLocator<IO::Loader>::Instance()->setDisconnectNotifer(onTrouble);
}

void RetryErrorNotifier::destroyed() {
    if (dialog_) engine::destroy(dialog_->object());
}

static std::string messageOf(bool isDisconnect, const std::string& errorMsg) {
    auto text = [](const char* key) { return Singleton<ErrorMessageTableAccessor>::Instance()->getMessage(key); };
    // Disk space is tested before isDisconnect, so it keeps its own message in either case. The
    // part between the first and second colon is inserted: "lackOfDislSpace:120:x" gives "120".
    // Without a second colon substr takes everything to the end, and without a first one the
    // message is empty.
    if (errorMsg.starts_with("lackOfDislSpace")) {
        const size_t colon = errorMsg.find(':');
        if (colon == std::string::npos) return "";
        return base::format(text("ERROR_MSG_LACK_OF_DISKSPACE"),
                            errorMsg.substr(colon + 1, errorMsg.find(':', colon + 1) - colon - 1));
    }
    if (isDisconnect) return text("ERROR_MSG_NETWORKDISCONNECT");
    return errorMsg.empty() ? text("ERROR_MSG_TIMEOUT") : errorMsg;
}

engine::Routine RetryErrorNotifier::onError(bool isDisconnect, std::optional<std::string> errorMsg) {
    // The caller may outlive this component: a restart ends the request a little later.
    engine::Ref<RetryErrorNotifier> self = this;
    if (!self) co_return;
    setEnabled(true);
    createErrorDialog(messageOf(isDisconnect, errorMsg.value_or("")));
    // Waits for the flag and not for a dialog of its own, because createErrorDialog() opens none
    // while another is up.
    while (GameRestarterDialog::IsValid) {
        co_await engine::nextFrame();
        if (!self) co_return;
    }
    // A timeout or a full disk is retried right after the press. A lost connection gets three more
    // seconds to come back, unless this component goes first.
    if (!isDisconnect) co_return;
    auto pause = engine::timer(3, engine::Clock::Unscaled).bindTo(this).run(); // in a paused battle, too
    co_await engine::until([&] { return pause.isDone() || !self; });
}

void RetryErrorNotifier::createErrorDialog(std::string msg) {
    if (GameRestarterDialog::IsValid) return;
    // Set before the screen is captured, because the picture may arrive later. A second error in
    // between would otherwise open a second dialog.
    GameRestarterDialog::IsValid = true;
    Fx::CapturerFrameBuffer::capturer().subscribe(
        [this, self = engine::Ref<RetryErrorNotifier>(this), msg](const GameRestarterDialog::Picture& picture) {
            if (!self) { // a restart has come in between: the next dialog must find the place free
                GameRestarterDialog::IsValid = false;
                return;
            }
            // Paired with play() in wait(). The state is entered before the dialog is shown, so
            // that a press finds wait() ready for its signal.
            ServiceLocator<ServiceLocatorRoot>::Instance()->pause();
            state_->transition(FSMBase::state<&RetryErrorNotifier::wait>(this));
            dialog_ = GameRestarterDialog::make();
            dialog_->show(msg, picture, engine::whileAlive(*this, [this] { onClick(); }));
        });
}

void RetryErrorNotifier::onClick() {
    // The member is emptied at once but the object lives one more frame, so destroyed() does not
    // destroy it a second time.
    engine::oneFrame().subscribe([dialog = std::exchange(dialog_, nullptr)](engine::Unit) {
        if (dialog) engine::destroy(dialog->object());
    });
    state_->call(0);
}

int RetryErrorNotifier::wait(int signal) {
    // Only a signal of 0 or more, such as the 0 from onClick(), resumes the services and leaves
    // the state.
    if (signal >= 0) {
        ServiceLocator<ServiceLocatorRoot>::Instance()->play();
        state_->exit();
    }
    return 0;
}
