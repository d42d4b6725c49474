#include "ui/pages/VexilHeader.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "ui/pages/VexilHeaderParts.h"
#include "ui/text/CountdownTimer.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/MessageBody.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Common::VexilHeader {

COMPONENT(Root)

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("clock_", clock_);
    f("batteryView_", batteryView_);
    f("titleBar_", titleBar_);
    f("opeMsgBar_", opeMsgBar_);
}

// Messages stand below the title of a window, a story's buttons and a boss's name. Over a page they cover the lower
// line here, where the radio runs, and not the page's own title.
static float topOfMessages() {
    const auto& windows = FullscreenWindow::RootFrame::AllRoots();
    const bool isInWindow = std::any_of(windows.begin(), windows.end(), [](auto* each) { return !each->IsClosing(); });
    const auto header = Root::Instance();
    if (isInWindow || !header) return -100;
    return header->IsVisible ? -52 : header->isOverBattle ? -184 : -100;
}

void Root::created() {
    instance_g = this;
    MessageBody::setTop(topOfMessages);
    clock_->setPower(false, true);
    batteryView_->refreshCache();
    titleBar_->setup();
    opeMsgBar_->setup();
    IsVisible.stream().bindTo(*this).subscribe([this](bool visible) { refresh(visible); });
}

// It shows itself after the film at the tutorial's start, when the flag changes for the first time.
void Root::refresh(bool visible) {
    const auto status = UserStatus::Instance();
    if (status && status->tutorialData.CurMainProg() && !Lessons::isUntil("main_opMovie")) isDraw_ = visible;
}

void Root::setTitle(const std::string& title) { titleBar_->setTitle(title); }
std::string Root::Title() const { return titleBar_->Title(); }

void Root::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const bool isShown = isDraw_ && FullscreenWindow::RootFrame::AllRoots().empty();
    if (isShown) {
        clock_->object()->setActive(true);
        clock_->setTotalSeconds(int64_t(Timer::ServerClock::CurrentLocal().timeOfDay().totalSeconds()));
        batteryView_->update(dt);
    }
    titleBar_->update(dt);
    opeMsgBar_->update(dt, isShown);
    mainAnim_->setFlag("Visible", isShown);
}

}
