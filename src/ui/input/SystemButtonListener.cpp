/*
 * Decides which listener may take the back key and the confirm keys. Enabled listeners stand in
 * three stacks, one for each level, and the last one of the first stack that isn't empty has the
 * focus. Disabling a listener sets a shared clock below zero; the focused one counts it up, and
 * until it reaches zero IsControllableNow is false for them all. The checker works out the back
 * key's tap once a frame, and listeners ask it through the service.
 */
#include "ui/input/SystemButtonListener.h"
#include "core/ServiceLocator.h"
#include "engine/Time.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include <algorithm>

namespace InputSystem {

COMPONENT(SystemButtonChecker)
COMPONENT(SystemButtonListener)

static bool isPressing() { return engine::Input::mouseButton(0) || !engine::Input::touches().empty(); }

bool SystemButtonChecker::IsEscapeKeyTapped() {
    return ServiceLocator<SystemButtonChecker>::Instance()->isEscapeKeyTapped_;
}

void SystemButtonChecker::eachLateUpdate() {
    using engine::Input;
    // Touches are masked before the change is looked for, so a key held through a touch gives its
    // tap when the touch ends.
    bool down = Input::key(engine::Key::Escape) && !isPressing();
    isEscapeKeyTapped_ = down && !isEscapeKeyDown_;
    isEscapeKeyDown_ = down;
}

namespace {

using Stack = std::vector<SystemButtonListener*>; // the last one is on top

Stack all_g;       // in order of creation
Stack levels_g[3]; // the first level that has one is served
float defocusedTimeCount_g = 0;

Stack& levelOf(SystemButtonListener::Priority priority) {
    switch (priority) {
    case SystemButtonListener::Priority::Frontmost: return levels_g[0];
    case SystemButtonListener::Priority::High: return levels_g[1];
    default: return levels_g[2];
    }
}

}

std::function<void()> SystemButtonListener::onBackKeyCheckCB;

void SystemButtonListener::fields(engine::Fields& f) {
    f("deforcusedMarginTimeLength_", deforcusedMarginTimeLength_);
    f("priority_", priority_);
}

SystemButtonListener* SystemButtonListener::create(engine::Transform* parent, Priority priority, float marginSeconds) {
    auto* listener = engine::Object::create("SystemButtonListener", parent)->add<SystemButtonListener>();
    listener->setControllableMarginTimeLength(marginSeconds);
    listener->setPriority(priority);
    return listener;
}

void SystemButtonListener::created() {
    isAwaken_ = true;
    all_g.push_back(this);
    if (isForceDisabled_)
        defocusedTimeCount_g = -deforcusedMarginTimeLength_;
    else
        levelOf(priority_).push_back(this);
}

void SystemButtonListener::destroyed() {
    // Takes it out of its level and starts the margin, unless it was disabled already.
    setForceDisabled(true);
    std::erase(all_g, this);
}

bool SystemButtonListener::IsFocused() const {
    if (!isAwaken_ || isForceDisabled_) return false;
    for (const Stack& level : levels_g) {
        if (!level.empty()) return level.back() == this;
    }
    return false;
}

bool SystemButtonListener::IsControllableNow() const {
    return !isForceDisabled_ && !isControlDisabled_ && IsFocused() && defocusedTimeCount_g >= 0;
}

bool SystemButtonListener::IsEscapeKeyTapped(bool stealthCheck) {
    if (!IsControllableNow()) return false;
    bool tapped = SystemButtonChecker::IsEscapeKeyTapped();
    // Called whether the key was tapped or not. The tap is read first, so the callback can't
    // change the answer.
    if (!stealthCheck && onBackKeyCheckCB) onBackKeyCheckCB();
    return tapped;
}

static bool isKeyDown(std::initializer_list<engine::Key> keys) {
    return !isPressing() && std::ranges::any_of(keys, engine::Input::keyDown);
}
static bool isConfirmKeyDown() { return isKeyDown({engine::Key::Return, engine::Key::KeypadEnter}); }
static bool isNextKeyDown() { return isConfirmKeyDown() || isKeyDown({engine::Key::Space}); }
bool SystemButtonListener::IsConfirmKeyTapped() const { return IsControllableNow() && isConfirmKeyDown(); }
bool SystemButtonListener::IsNextKeyTapped() const { return IsControllableNow() && isNextKeyDown(); }

bool SystemButtonListener::isNextKeyTapped(const engine::Object& area) {
    const auto* events = isNextKeyDown() ? engine::EventSystem::current() : nullptr;
    // The first thing hit in the middle must be `area` or lie inside it. Focus and margin play no
    // part here.
    const engine::Object* hit = events ? events->hitFirst(engine::Screen::size() / 2).object.get() : nullptr;
    while (hit && hit != &area) hit = hit->parent();
    return hit;
}

void SystemButtonListener::eachLateUpdate() {
    // Only one listener has the focus, so the clock advances once a frame, by real time. A margin
    // of 0.1 takes about six frames at 60 a second.
    if (IsFocused()) defocusedTimeCount_g += engine::Time::unscaledDelta();
}

// Before created has run only the flag is kept, and created acts on it. Enabling puts the listener
// on top of its level however old it is; disabling restarts the margin even for one that wasn't on
// top.
void SystemButtonListener::setForceDisabled(bool disabled) {
    if (disabled == isForceDisabled_) return;
    isForceDisabled_ = disabled;
    if (!isAwaken_) return;
    if (disabled) {
        defocusedTimeCount_g = -deforcusedMarginTimeLength_;
        std::erase(levelOf(priority_), this);
    } else {
        levelOf(priority_).push_back(this);
    }
}

void SystemButtonListener::setPriority(Priority priority) {
    if (!isAwaken_) {
        priority_ = priority;
        return;
    }
    if (isForceDisabled_ || priority == priority_) return;
    std::erase(levelOf(priority_), this);
    // Must come before the rebuild, or the loop would still count this listener to its old level
    // and leave it out.
    priority_ = priority;
    // The level is built anew in order of creation.
    Stack& level = levelOf(priority);
    level.clear();
    for (SystemButtonListener* listener : all_g) {
        if (&levelOf(listener->priority_) == &level && !listener->isForceDisabled_) level.push_back(listener);
    }
}

}
