/*
 * Fades the queue panel in and out, writes its numbers and, while it is shown, reads taps and the
 * back key in each update. The tap action belongs to the caller and runs only when the screen
 * isn't locked; the back key works in both cases. Input counts from the end of the fade-in to the
 * start of the fade-out.
 */
#include "boot/LoginLimitUI.h"
#include "app/AppInfo.h"
#include "base/Format.h"
#include "boot/ResourcesSimpleDialog.h"
#include "engine/widgets/Canvas.h"
#include "platform/Native.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Title {

using engine::Routine;

COMPONENT(LoginLimitUI)

void LoginLimitUI::fields(engine::Fields& f) {
    f("nextArea_", nextArea_);
    f("canvasGroup_", canvasGroup_);
    f("waitLabel_", waitLabel_);
    f("statusLabel_", statusLabel_);
    f("infoRect_", infoRect_);
    f("infoLabelRect_", infoLabelRect_);
    f("sysBtnListener_", sysBtnListener_);
}

static std::string waitMessage() { return ResourcesSimpleDialog::getMessageStr("LOGIN_LIMIT_ERROR_MSG"); }

void LoginLimitUI::started() {
    waitMsgFormat_ = waitMessage();
    infoRect_->setSize(infoLabelRect_->size() + engine::Vector2(20, 20));
}

void LoginLimitUI::destroyed() { toTap_ = nullptr; }

void LoginLimitUI::WaitCount(int64_t count) {
    // May be called before started has run, so the format is fetched here too.
    if (waitMsgFormat_.empty()) waitMsgFormat_ = waitMessage();
    // At exactly the limit the count is 0, and the player still reads 1.
    waitLabel_->setText(base::format(waitMsgFormat_, std::max<int64_t>(count, 1)));
}

void LoginLimitUI::IsScreenLock(bool lock) {
    infoRect_->object()->setActive(!lock);
    isScreenLock_ = lock;
}

void LoginLimitUI::setStatusCount(int64_t online, int64_t limit) {
    std::string version = AppInfo::Version();
    std::erase_if(version, [](char c) { return c == '\r' || c == '\n'; });
    statusLabel_->setText(base::format("{0}  {1}/{2}", version, online, limit));
}

Routine LoginLimitUI::play(float target) {
    const bool isUp = target >= 1;
    for (;;) {
        // Moves by 0.1 a frame, so a full fade takes about ten frames at whatever frame rate. Sums
        // of 0.1 needn't hit the target exactly, hence the comparison by direction and the exact
        // value set at the end.
        const float alpha = canvasGroup_->alpha() + (isUp ? 0.1f : -0.1f);
        canvasGroup_->setAlpha(alpha);
        if (isUp ? alpha >= target : alpha <= target) break;
        co_await engine::nextFrame();
    }
    canvasGroup_->setAlpha(target);
}

Routine LoginLimitUI::show() {
    co_await play(1);
    isShow_ = true;
}

Routine LoginLimitUI::hide() {
    isShow_ = false;
    co_await play(0);
}

void LoginLimitUI::eachUpdate() {
    if (!isShow_) return;
    if (!isScreenLock_) {
        input_.update(nextArea_->IsPointerInside());
        const bool isTapped = input_.IsLastTapped && input_.LastTappedParam.isShortTap;
        if ((isTapped || InputSystem::SystemButtonListener::isNextKeyTapped(*nextArea_->object())) && toTap_) toTap_();
    }
    if (takesKeyAlways_ ? InputSystem::SystemButtonChecker::IsEscapeKeyTapped()
                        : sysBtnListener_->IsEscapeKeyTapped(false))
        Native::applicationQuit();
}

}
