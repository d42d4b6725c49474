/*
 * Shows one line of text at a time. The static show either hands the line to the scene's Root or
 * puts it in a queue shared by all Roots, and eachUpdate takes the next one out when the body is
 * no longer visible.
 */
#include "ui/windows/Snackbar.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include <deque>

COMPONENT(Common::Snackbar::Body)
COMPONENT(Common::Snackbar::Root)

namespace Common::Snackbar {

static std::deque<std::string> schedule_g;
// The queue is static and outlives a Root, so it needs a clearing of its own.
static const engine::World::AtEnd forgetAll{[] { schedule_g.clear(); }};

void Body::hide() {
    if (Visible()) mainAnim_->play("Hidden", 0, 0);
}

engine::Ref<Root> Root::Inst() { return ServiceLocator<Root>::InstanceOrNull(); }

void Root::fields(engine::Fields& f) { f("bodyPrefab_", bodyPrefab_); }

void Root::created() {
    if (Inst()) Diagnostics::Error::warn("");
    if (ServiceLocator<Root>::Valid()) ServiceLocator<Root>::clear();
    ServiceLocator<Root>::set(this);
    body_ = engine::instantiate(bodyPrefab_, transform());
    body_->setup();
}

// Without a Root even an urgent line waits, but at the front.
void Root::show(std::string_view mes, bool withQueue) {
    if (withQueue)
        schedule_g.emplace_back(mes);
    else if (auto root = Inst())
        root->showCore(std::string(mes));
    else
        schedule_g.emplace_front(mes);
}

void Root::showCore(const std::string& mes) {
    body_->hide();
    body_->show(mes);
}

void Root::eachUpdate() {
    body_->update();
    if (body_->Visible() || schedule_g.empty()) return;
    const std::string next = std::move(schedule_g.front());
    schedule_g.pop_front();
    showCore(next);
}

}
