/*
 * Keeps a list of drawing callbacks, sorted by priority, and runs it at each GUI pass of one
 * component. Registering asks for that component, and a late update that finds the list empty lets
 * it go. Callbacks end by answering true, by number through `remove`, or through a subscription
 * that sets a shared flag.
 */
#include "core/ImmediateGUIProxy.h"
#include "core/ServiceLocator.h"

namespace UI {

// Shared between the list and the copy that a running pass works on, so `isOver` reaches both.
struct Entry {
    int priority;
    std::function<bool()> callback;
    int number;
    bool isOver = false;
};
static std::vector<std::shared_ptr<Entry>> entries_g; // in the order of drawing

int ImmediateGUIProxy::registCallback(std::function<bool()> callback, int priority) {
    ServiceLocator<ImmediateGUIProxyImpl>::create();
    // Goes before the first entry of higher priority and so after its equals: a new 5 among 0, 5,
    // 9 lands between 5 and 9.
    auto behind = std::find_if(entries_g.begin(), entries_g.end(), [&](auto& e) { return e->priority > priority; });
    static int last_g = 0;
    entries_g.insert(behind, std::make_shared<Entry>(Entry{priority, std::move(callback), ++last_g}));
    return last_g;
}

void ImmediateGUIProxy::remove(int number) {
    auto found = std::find_if(entries_g.begin(), entries_g.end(), [&](auto& e) { return e->number == number; });
    if (found == entries_g.end()) return;
    (*found)->isOver = true; // a pass may be under way
    entries_g.erase(found);
}

std::shared_ptr<engine::Reactive<bool>> ImmediateGUIProxy::regist(std::function<void()> action, bool, int) {
    auto isOn = std::make_shared<engine::Reactive<bool>>(false);
    auto shown = std::make_shared<engine::Serial>();
    // Switching on registers the action anew with priority -1, beneath entries of 0 and above;
    // switching off puts an empty subscription in its place.
    auto change = [action = std::move(action), shown](bool on) {
        *shown = on ? registAction(action, -1) : engine::Subscription();
    };
    isOn->stream().subscribe(change, {}, [shown] { shown->dispose(); });
    return isOn;
}

engine::Subscription ImmediateGUIProxy::registAction(std::function<void()> action, int priority) {
    auto isOver = std::make_shared<bool>(false);
    registCallback(
        [action = std::move(action), isOver] {
            action();
            // Read after the action, so one that disposes its own subscription ends in the same
            // pass.
            return *isOver;
        },
        priority);
    return engine::Subscription::onDispose([isOver] { *isOver = true; });
}

void ImmediateGUIProxy::removeAll() { entries_g.clear(); }

void ImmediateGUIProxyImpl::immediateGui() {
    engine::Gui::setDepth(-32768);
    // Walks a copy, as callbacks may add or remove entries. One added now is first drawn in the
    // next pass, and one taken out by `remove` is skipped through its flag.
    for (auto& entry : std::vector(entries_g))
        if (!entry->isOver && entry->callback()) entry->isOver = true;
    std::erase_if(entries_g, [](auto& entry) { return entry->isOver; });
}

void ImmediateGUIProxyImpl::eachLateUpdate() {
    if (entries_g.empty()) ServiceLocator<ImmediateGUIProxyImpl>::clear();
}

void ImmediateGUIProxyImpl::destroyed() { entries_g.clear(); }

}
