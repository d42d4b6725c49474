/*
 * Delivers a clip's event to an object by calling the operations of that name on its components.
 * Components announce operations through fields(), the same walk that lists their data; Finder
 * notes those that match, and call() then invokes them with the event's argument.
 */
#include "engine/ClipEvents.h"
#include "base/Log.h"
#include "base/Value.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include <set>

namespace engine {

namespace {

struct Finder : Fields {
    std::string_view wanted;
    struct Found {
        Component* component;
        void* self;
        Invoke invoke;
    };
    std::vector<Found> found;
    // Set by call() before each walk, because operation() isn't told whose operation it gets.
    Component* component = nullptr;

    void field(const char*, void*, const FieldType&, const FieldNote&) override {}
    void operation(const char* name, void* self, Invoke invoke, const FieldNote&) override {
        if (name == wanted) found.push_back({component, self, invoke});
    }
};

base::Value argumentOf(const ClipEvent& event) {
    if (const int* whole = std::get_if<int>(&event.argument)) return *whole;
    if (const float* real = std::get_if<float>(&event.argument)) return *real;
    if (const std::string* text = std::get_if<std::string>(&event.argument)) return *text;
    return {};
}

}

void call(Object& object, const ClipEvent& event) {
    // First all who have it: a handler may change the object or destroy it.
    Finder finder;
    finder.wanted = event.operation;
    for (Component* component : object.components()) {
        finder.component = component;
        component->fields(finder);
    }
    if (finder.found.empty()) {
        // A looping clip would repeat the warning each round, so it is given once per object name
        // and operation. The line break keeps the two apart in the key.
        static std::set<std::string> told;
        if (told.insert(object.name() + "\n" + event.operation).second)
            base::logWarning("A clip calls \"" + event.operation + "\", which no component of \"" + object.name() +
                             "\" has.");
        return;
    }
    const base::Value argument = argumentOf(event);
    for (const Finder::Found& each : finder.found)
        if (!each.component->isDestroyed())
            guarded("\"" + event.operation + "\" of \"" + object.name() + "\"",
                    [&] { each.invoke(each.self, argument); });
}

}
