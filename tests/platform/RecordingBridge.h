#pragma once
#include "platform/Bridge.h"
#include <map>

namespace Platform {

// Writes down every call and answers what the test has said, or as a missing method.
class RecordingBridge final : public Bridge {
public:
    std::vector<std::string> calls; // "type.method(argument, …)", as JSON
    std::map<std::string, std::function<base::Value(const Arguments&)>, std::less<>> answers; // by "type.method"
    std::map<std::string, base::Value, std::less<>> fields;
    bool answersAll = false; // what has no answer gives null instead of being missing
    bool webView = false;

    base::Value call(std::string_view type, std::string_view method, Arguments arguments) override;
    base::Value field(std::string_view type, std::string_view name) override;
    bool hasWebView() const override { return webView; }
};

// A recording bridge in the platform's place, for as long as this lives.
class RecordedPlatform {
public:
    RecordedPlatform();
    ~RecordedPlatform() { Bridge::set(nullptr); }
    RecordedPlatform(const RecordedPlatform&) = delete;
    RecordingBridge* operator->() const { return bridge_; }

private:
    RecordingBridge* bridge_;
};

}
