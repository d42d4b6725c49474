/*
 * Holds the one bridge, made on first use unless another was set, and carries the platform's
 * answers back to the game through the main thread.
 */
#include "platform/Bridge.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/Operations.h"
#include "engine/Stream.h"
#include "platform/LinuxBridge.h"

namespace Platform {
namespace {

std::unique_ptr<Bridge> instance;

void deliver(const std::string& name, const std::string& method, const std::string& text) {
    engine::Object* object = engine::Object::find(name);
    if (!object)
        return base::logWarning("The platform calls \"" + method + "\" of \"" + name + "\", which isn't there.");
    if (!engine::callOperation(*object, method, text))
        base::logWarning("The platform calls \"" + method + "\", which \"" + name + "\" doesn't have.");
}

}

Bridge& Bridge::Instance() {
    if (!instance) instance = std::make_unique<LinuxBridge>();
    return *instance;
}

void Bridge::set(std::unique_ptr<Bridge> bridge) { instance = std::move(bridge); }

void send(std::string object, std::string method, std::string text) {
    // The texts are captured by value, as the caller's may be gone when this runs. The object is
    // looked up only then, so it may have vanished meanwhile.
    engine::Dispatcher::postToMain([=] { deliver(object, method, text); });
}

void logFailure() {
    try {
        // Throws the exception being handled once more to learn its text. Outside a catch block
        // this would end the program.
        throw;
    } catch (const std::exception& e) {
        base::logWarning(std::string("platform: ") + e.what());
    }
}

}
