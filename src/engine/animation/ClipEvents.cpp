/*
 * Turns a clip's event into a call of the named operation on an object, handing over the event's
 * argument as a generic value, and logs a warning when callOperation finds no taker.
 */
#include "engine/animation/ClipEvents.h"
#include "base/Log.h"
#include "base/Value.h"
#include "engine/Object.h"
#include "engine/Operations.h"
#include <set>

namespace engine {

namespace {

base::Value argumentOf(const ClipEvent& event) {
    if (const int* whole = std::get_if<int>(&event.argument)) return *whole;
    if (const float* real = std::get_if<float>(&event.argument)) return *real;
    if (const std::string* text = std::get_if<std::string>(&event.argument)) return *text;
    return {};
}

}

void call(Object& object, const ClipEvent& event) {
    if (callOperation(object, event.operation, argumentOf(event))) return;
    static std::set<std::string> told;
    // The line break keeps name and operation apart within the key. Objects that share a name
    // share the warning too.
    if (told.insert(object.name() + "\n" + event.operation).second)
        base::logWarning("A clip calls \"" + event.operation + "\", which no component of \"" + object.name() +
                         "\" has.");
}

}
