#pragma once
#include "core/TriggerReference.h"

// Notifies when a count reaches its target. Callers count with `Reference(Reference() + 1)`.
class CounterTrigger : public TriggerReference<int> {
public:
    CounterTrigger(int target, std::function<void()> notify) {
        TriggerReference::setup(0, [target](int count) { return count == target; }, std::move(notify));
    }
};
