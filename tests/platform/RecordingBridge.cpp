/*
 * Writes a call down before looking for its answer, so that one ending in Missing is recorded too.
 * Reading a field leaves no record.
 */
#include "tests/platform/RecordingBridge.h"
#include "base/Json.h"

namespace Platform {

base::Value RecordingBridge::call(std::string_view type, std::string_view method, Arguments arguments) {
    std::string name = std::string(type) + "." + std::string(method), text = name + "(";
    for (size_t i = 0; i < arguments.size(); ++i) text += (i ? ", " : "") + base::writeJson(arguments[i]);
    calls.push_back(text + ")");
    auto it = answers.find(name);
    if (it != answers.end()) return it->second(arguments);
    if (!answersAll) throw Missing("nobody answers " + name);
    return {};
}

base::Value RecordingBridge::field(std::string_view type, std::string_view name) {
    auto it = fields.find(std::string(type) + "." + std::string(name));
    if (it == fields.end()) throw Missing("nobody answers " + std::string(name));
    return it->second;
}

RecordedPlatform::RecordedPlatform() {
    // Bridge::set takes the ownership, so the plain pointer is fetched before the move. It holds
    // until the destructor sets another bridge.
    auto bridge = std::make_unique<RecordingBridge>();
    bridge_ = bridge.get();
    Bridge::set(std::move(bridge));
}

}
