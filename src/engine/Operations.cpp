#include "engine/Operations.h"
#include "engine/Object.h"
#include "engine/Report.h"

namespace engine {
namespace {

struct Finder final : Fields {
    std::string_view wanted;
    struct Found {
        Component* component;
        void* self;
        Invoke invoke;
    };
    std::vector<Found> found;
    Component* component = nullptr;

    void field(const char*, void*, const FieldType&, const FieldNote&) override {}
    void operation(const char* name, void* self, Invoke invoke, const FieldNote&) override {
        if (name == wanted) found.push_back({component, self, invoke});
    }
};

std::vector<Finder::Found> find(Object& object, std::string_view name) {
    Finder finder;
    finder.wanted = name;
    for (Component* component : object.components()) {
        finder.component = component;
        component->fields(finder);
    }
    return std::move(finder.found);
}

}

bool hasOperation(Object& object, std::string_view name) { return !find(object, name).empty(); }

bool callOperation(Object& object, std::string_view name, const base::Value& argument) {
    // First all who have it: a handler may change the object or destroy it.
    const std::vector<Finder::Found> found = find(object, name);
    const std::string where = "\"" + std::string(name) + "\" of \"" + object.name() + "\"";
    for (const Finder::Found& each : found) {
        if (!each.component->isDestroyed()) guarded(where, [&] { each.invoke(each.self, argument); });
    }
    return !found.empty();
}

}
