#pragma once
#include "base/Value.h"
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What the phone's own side used to give: classes with static methods, called by name with boxed arguments. The game
// reaches them only through the static classes beside this file, which know every name and every fallback.
namespace Platform {

// This system has no such class, method or field.
struct Missing : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Bridge {
public:
    using Arguments = std::vector<base::Value>;

    virtual ~Bridge() = default;
    virtual base::Value call(std::string_view type, std::string_view method, Arguments arguments = {}) = 0;
    virtual base::Value field(std::string_view type, std::string_view name) = 0;

    // A web page can be shown inside the game.
    virtual bool hasWebView() const { return false; }

    static Bridge& Instance();
    static void set(std::unique_ptr<Bridge> bridge); // null: this machine again
};

// An answer of the platform: a method of the components on an active object, with one text, in the next frame on the
// main thread. Unknown names are logged. From any thread.
void send(std::string object, std::string method, std::string text);

// The call with its fallback, and a line in the log where it fails and `logs` is set.
template <class T, class F>
T attempt(F&& call, T fallback, bool logs = false);
void logFailure();

template <class T, class F>
T attempt(F&& call, T fallback, bool logs) {
    try {
        return call();
    } catch (const std::exception&) {
        if (logs) logFailure();
        return fallback;
    }
}

}
