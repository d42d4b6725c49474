#include "platform/Bridge.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/Stream.h"
#include "platform/LinuxBridge.h"

namespace Platform {
namespace {

std::unique_ptr<Bridge> instance;

struct Finder : engine::Fields {
    std::string_view wanted;
    std::vector<std::pair<void*, Invoke>> found;
    void field(const char*, void*, const engine::FieldType&, const engine::FieldNote&) override {}
    void operation(const char* name, void* self, Invoke invoke, const engine::FieldNote&) override {
        if (name == wanted) found.emplace_back(self, invoke);
    }
};

void deliver(const std::string& name, const std::string& method, const std::string& text) {
    engine::Object* object = engine::Object::find(name);
    if (!object)
        return base::logWarning("The platform calls \"" + method + "\" of \"" + name + "\", which isn't there.");
    Finder finder;
    finder.wanted = method;
    for (engine::Component* component : object->components()) component->fields(finder);
    if (finder.found.empty())
        base::logWarning("The platform calls \"" + method + "\", which \"" + name + "\" doesn't have.");
    const base::Value argument = text;
    for (auto [self, invoke] : finder.found) {
        engine::guarded(name + "." + method, [&] { invoke(self, argument); });
    }
}

}

Bridge& Bridge::Instance() {
    if (!instance) instance = std::make_unique<LinuxBridge>();
    return *instance;
}

void Bridge::set(std::unique_ptr<Bridge> bridge) { instance = std::move(bridge); }

void send(std::string object, std::string method, std::string text) {
    engine::Dispatcher::postToMain([=] { deliver(object, method, text); });
}

void logFailure() {
    try {
        throw;
    } catch (const std::exception& e) {
        base::logWarning(std::string("platform: ") + e.what());
    }
}

}
