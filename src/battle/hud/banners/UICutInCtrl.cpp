/*
 * Queues banner requests and shows them one at a time. insert starts a request at once if no
 * banner is active, and otherwise eachUpdate moves on when the active one has switched itself off.
 * A request finds its banner by being offered to the list until one accepts it.
 */
#include "battle/hud/banners/UICutInCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "core/time/AppTime.h"
#include "engine/animation/Animator.h"

COMPONENT(BattleUI::CutIn::UICutInCtrl)

namespace BattleUI::CutIn {

void UICutInBase::fields(engine::Fields& f) { f("animator_", animator_); }
// A banner without an animator counts as over, so it closes at its first update.
bool UICutInBase::hasEnded() const { return !animator_ || animator_->current().time >= 1; }
void UICutInBase::eachUpdate() {
    if (hasEnded()) end();
}

void UICutInCtrl::fields(engine::Fields& f) { f("list_", list_); }

UICutInCtrl* UICutInCtrl::Instance() {
    auto* display = BattleUICtrl::Instance();
    return display ? display->UICutInCtrl() : nullptr;
}

void UICutInCtrl::setup() {
    for (const auto& widget : list_) {
        if (!widget) continue;
        // Each banner is active during its own setup and hidden afterwards until it is played.
        widget->object()->setActive(true);
        widget->setup();
        widget->object()->setActive(false);
    }
}

void UICutInCtrl::insert(UICutInBase::Request request) {
    reserveList_.push_back(std::move(request));
    if (!active_) playNext();
}
// active_ is left alone, so the queue runs on beside it. The request must not be null.
void UICutInCtrl::forcePlay(const UICutInBase::Request& request) { offer(*request); }
void UICutInCtrl::forceCutOut() {
    active_ = nullptr;
    reserveList_.clear();
}

UICutInBase* UICutInCtrl::offer(const UICutInBase::InfoBase& info) {
    // The order of list_ decides if several would accept.
    for (const auto& widget : list_)
        if (widget && widget->play(info)) return widget;
    return nullptr;
}

void UICutInCtrl::playNext() {
    // A request that no banner takes is dropped and the next one tried.
    while (!reserveList_.empty() && !active_) {
        const UICutInBase::Request next = reserveList_.front();
        reserveList_.pop_front();
        active_ = offer(*next);
    }
}

void UICutInCtrl::eachUpdate() {
    if (active_ && active_->isPlaying()) return;
    active_ = nullptr;
    // Waiting requests are not started from here during a pause.
    if (!Common::AppTime::Instance()->IsPause()) playNext();
}

}
