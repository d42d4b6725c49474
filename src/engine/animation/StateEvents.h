#pragma once
#include "engine/Stream.h"
#include "engine/animation/AnimatorMachine.h"

namespace engine {

struct StateEvent {
    int layer = 0;
    StateInfo state;
};

// What happens to the states of an animator. In a transition both states update.
struct StateEvents {
    Subject<StateEvent> entry, update, exit;
};

}
