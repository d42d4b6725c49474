/*
 * Each pass of the immediate GUI appends the touches and the mouse state of that moment to one
 * list, which the lookups then search from its oldest entry to its newest. The recording callback
 * holds a shared cell that points to the accumulator, not the accumulator itself, so it may run
 * once more after disposal. The owner has to call `reset` after reading: old entries stay
 * otherwise, and a full list takes no more.
 */
#include "ui/input/ImmediateInputAccumulator.h"
#include "core/ImmediateGUIProxy.h"
#include "engine/Time.h"

namespace InputSystem {

using engine::Input;
using engine::TouchPhase;
using Accumulator = ImmediateInputAccumulator;

Accumulator::Param::Param(const engine::Touch& touch, Type type) : Param(touch.position, type) {
    fingerId = touch.fingerId;
}
Accumulator::Param::Param(engine::Vector2 pos, Type type)
    : time(float(engine::Time::realtime())), type(type), pos(pos) {}

Accumulator::ImmediateInputAccumulator() : self_(std::make_shared<Accumulator*>(this)) {
    disposable_ = UI::ImmediateGUIProxy::regist(
        [self = self_] {
            if (*self) (*self)->record();
        },
        -1);
}

void Accumulator::clear() {
    *self_ = nullptr;
    disposable_.dispose();
}

void Accumulator::IsEnable(bool enable) {
    if (std::exchange(isEnable_, enable) != enable) reset();
}

void Accumulator::record() {
    // The cap is tested once per pass, so a list of exactly 120 still takes a whole further pass.
    if (!isEnable_ || inputEventList_.size() > MostRecords) return;
    for (const engine::Touch& touch : Input::touches()) {
        const bool isOver = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
        const bool begins = touch.phase == TouchPhase::Began;
        inputEventList_.emplace_back(touch, isOver ? Param::Type::Up : begins ? Param::Type::Down : Param::Type::Touch);
    }
    if (!Input::mousePresent()) return; // then the fingers drive it
    const Param::Type type = Input::mouseButtonDown(0) ? Param::Type::Down
                             : Input::mouseButton(0)   ? Param::Type::Touch
                                                       : Param::Type::Up;
    // A mouse at rest yields Up too, so Up is recorded just in the frame of the release.
    if (type != Param::Type::Up || Input::mouseButtonUp(0)) inputEventList_.emplace_back(Input::mousePosition(), type);
}

Accumulator::Found Accumulator::find(int fingerId, bool last, bool touchToo, Param::Type type) const {
    Found found;
    for (const Param& each : inputEventList_) {
        const bool fits = each.type == type || (touchToo && each.type == Param::Type::Touch);
        if (!fits || (fingerId >= 0 && each.fingerId != fingerId)) continue;
        found = each;
        if (!last) break;
    }
    return found;
}

}
