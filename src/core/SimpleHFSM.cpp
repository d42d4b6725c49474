/*
 * Delivers events and carries out transitions for nested states. An event travels down the chain
 * of `currentState_` links, while the paths, the waiting targets and the watches are used in the
 * top machine alone. Since a handler may destroy that machine, a `Watch` on the stack is tested
 * after handlers return and before members are touched again.
 */
#include "core/SimpleHFSM.h"
#include "core/Diagnostics.h"
#include <utility>

namespace StateMachineBase::SimpleHFSM {

// Watches form a stack through `outer`, so they have to end in reverse order of creation, as local
// variables do.
struct CoreMachineBase::Watch {
    explicit Watch(CoreMachineBase& top) : top(&top), outer(top.watches_) { top.watches_ = this; }
    ~Watch() {
        if (top) top->watches_ = outer;
    }
    explicit operator bool() const { return top; }
    CoreMachineBase* top; // null once it is gone
    Watch* outer;
};

CoreMachineBase::~CoreMachineBase() {
    for (Watch* watch = watches_; watch; watch = watch->outer) watch->top = nullptr;
}

void CoreMachineBase::send(const Event& event) {
    if (currentState_) currentState_->send(event);
}

void CoreMachineBase::sendInverse(const Event& event) {
    if (currentState_) currentState_->sendInverse(event);
}

void CoreMachineBase::transition(IState& target) {
    if (&target.Root() != this) throw Diagnostics::SystemError("異なるMachineのStateが指定されました");
    // Queued before the test, so that a request made inside a handler is picked up by the loop
    // that is already running further out.
    waiting_.push_back(&target);
    if (changing_) return;

    Watch watch(*this);
    // Also runs when a handler throws: the remaining targets are dropped and the machine accepts
    // transitions again. It is declared after `watch`, which it still reads.
    struct Changing {
        Watch& watch;
        ~Changing() {
            if (!watch) return;
            watch.top->changing_ = false;
            watch.top->waiting_.clear();
        }
    } changing{watch};
    changing_ = true;
    // By index, since handlers may append to the list meanwhile.
    for (size_t i = 0; watch && i < waiting_.size(); ++i) change(*waiting_[i], watch);
}

void CoreMachineBase::change(IState& target, const Watch& watch) {
    std::swap(currentStateTree_, lastStateTree_);
    auto &path = currentStateTree_, &old = lastStateTree_;
    path.clear();
    for (IState* state = &target; state; state = state->parentState_) path.push_back(state);
    std::reverse(path.begin(), path.end());

    IState* source = old.empty() ? nullptr : old.back();
    // From A/B to A/C the paths share one state, so `same` is 1: B is left, C is entered, and A
    // gets neither event.
    size_t same = std::mismatch(path.begin(), path.end(), old.begin(), old.end()).first - path.begin();
    bool within = same == path.size(); // the last target itself or one around it: it is left and entered again
    IState& entered = within ? target : *path[same];
    IState* left = within ? &target : same < old.size() ? old[same] : nullptr;

    if (left) left->sendInverse(Event(SignalExit{source, &target}));
    if (!watch) return;
    // Moved only after the exit events, whose handlers still see the old child in
    // `CurrentState()`.
    for (size_t i = same; i < path.size(); ++i) path[i]->parent_.currentState_ = path[i];
    entered.send(Event(SignalEnter{source, &target}));
}

IState::IState(CoreMachineBase& parent)
    : parent_(parent),
      parentState_(dynamic_cast<IState*>(&parent)),
      topParent_(parentState_ ? parentState_->topParent_ : parent) {}

void IState::send(const Event& event) {
    Watch watch(topParent_);
    handle(event);
    // `currentState_` is read after the handler has run, so if that changed the child, the new
    // child gets the event.
    if (watch) CoreMachineBase::send(event);
}

void IState::sendInverse(const Event& event) {
    Watch watch(topParent_);
    CoreMachineBase::send(event);
    if (watch) handle(event);
}

}
