/*
 * Runs the button that opens the side job window and the alert mark on it. Body wires the click
 * when it is created and checks the user's progress on each update to show or hide the mark.
 * Handler keeps callbacks and the interactable state for as long as it has no body, and talks to
 * the body otherwise.
 */
#include "screens/missions/arbeit/GlobalButton.h"
#include "app/Game.h"
#include "core/time/ServerClock.h"
#include "screens/missions/arbeit/ArbeitWindow.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/marks/MiniAlertMark.h"
#include "user/UserStatus.h"

namespace Common::Arbeit::GlobalButton {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("mark_", mark_);
}

void Body::created() {
    if (mark_) {
        mark_->setup(MiniAlertMark::Body::Mode::ExclaMark);
        mark_->Body->amount = 1;
        mark_->update(0);
    }
    if (!btn_) return;
    // The callbacks are looked up at the click, not copied here, so a page may set them after
    // creation.
    btn_->onClick.add([this] {
        if (onWindowOpen) onWindowOpen();
        Window::Body::create(Game::TexManager(), engine::whileAlive(*this, [this] {
                                 if (onWindowClose) onWindowClose();
                             }));
    });
}

// Somebody is back, or a reward can be fetched.
void Body::eachUpdate() {
    if (!mark_) return;
    const auto& jobs = UserStatus::Instance()->arbeitData.progressData;
    // The end time counts only while a job is running, and is compared with the server's clock,
    // not the device's.
    const bool isBack = jobs.IsWorking() && jobs.EndAt() <= Timer::ServerClock::CurrentUTS();
    mark_->object()->setActive(isBack || jobs.IsEnableMidRwd() || jobs.IsEnableCompRwd());
}

bool Body::Interactable() const { return btn_ && btn_->isInteractable(); }
void Body::Interactable(bool on) {
    if (btn_) btn_->setInteractable(on);
}

void Handler::fields(engine::Fields& f) {
    f("prefab_", prefab_);
    f("body_", body_);
}

const std::function<void()>& Handler::OnWindowOpen() const {
    // Falls back to the stored action when the body is missing or has none of its own.
    return body_ && body_->onWindowOpen ? body_->onWindowOpen : onWindowOpen_;
}
const std::function<void()>& Handler::OnWindowClose() const {
    return body_ && body_->onWindowClose ? body_->onWindowClose : onWindowClose_;
}
void Handler::OnWindowOpen(std::function<void()> action) {
    (body_ ? body_->onWindowOpen : onWindowOpen_) = std::move(action);
}
void Handler::OnWindowClose(std::function<void()> action) {
    (body_ ? body_->onWindowClose : onWindowClose_) = std::move(action);
}
void Handler::Interactable(bool on) {
    if (body_)
        body_->Interactable(on);
    else
        interactable_ = on;
}

}
