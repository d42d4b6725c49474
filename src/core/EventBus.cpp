/*
 * Delivers an event by walking the registrations from the newest to the oldest and looking up its
 * exact type in each one's handler table.
 */
#include "core/EventBus.h"
#include <algorithm>

void EventBus::unregister(const void* inst) {
    if (!inst) throw std::invalid_argument("instance is null");
    auto found = std::find_if(instances_.begin(), instances_.end(), [&](const Entry& e) { return e.inst == inst; });
    if (found != instances_.end()) instances_.erase(found);
}

void EventBus::postAs(const std::type_info& type, const void* param) {
    for (size_t i = instances_.size(); i-- > 0;) {
        if (i >= instances_.size()) continue; // a handler has unregistered some
        if (!param) throw std::invalid_argument("parameter is null");
        // A copy, because the handler may register or unregister objects and so move the vector's
        // contents.
        const Entry entry = instances_[i];
        auto handler = entry.handlers->find(type);
        if (handler != entry.handlers->end()) handler->second(entry.inst, param);
    }
}
