/*
 * Changes states by sending EXIT to the old one and ENTER to the new. Either handler may destroy
 * the machine, so a Watch on the stack tells whether members may still be touched.
 */
#include "core/FSMBase.h"

namespace StateMachineBase {

// Watches of nested calls form a chain from the innermost outwards, and the machine's destructor
// clears them all.
struct FSMBase::Watch {
    explicit Watch(FSMBase& machine) : machine(&machine), outer(machine.watches_) { machine.watches_ = this; }
    ~Watch() {
        if (machine) machine->watches_ = outer;
    }
    FSMBase* machine; // null once it is gone
    Watch* outer;
};

FSMBase::~FSMBase() {
    for (Watch* watch = watches_; watch; watch = watch->outer) watch->machine = nullptr;
}

void FSMBase::transition(State next) {
    Watch watch(*this);
    State left = state_;
    left(Signal::EXIT);
    if (!watch.machine) return;
    state_ = next;
    next(Signal::ENTER);
    if (watch.machine) isStateChange_ = true;
}

void FSMBase::exit() {
    Watch watch(*this);
    transition(onDeafultState_);
    if (!watch.machine || !exitCallback_) return;
    // Called through a copy, which outlives the member if the callback drops the machine or
    // registers another.
    ExitCallback callback = exitCallback_;
    callback();
}

}
