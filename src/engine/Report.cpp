#include "engine/Report.h"
#include "base/Log.h"
#include "engine/StackNames.h"
#include <cstring>
#include <cxxabi.h>
#include <dlfcn.h>
#include <mutex>
#include <typeinfo>

namespace {

// Where the latest exceptions were thrown. Some are reported much later, after others, or on another thread.
struct Place {
    const void* exception = nullptr;
    engine::CallStack stack;
};
Place places[32];
size_t nextPlace = 0;
std::mutex placesLock;

void remember(const void* exception) {
    const Place here{exception, engine::CallStack::here()};
    std::lock_guard lock(placesLock);
    for (Place& place : places) {
        if (place.exception == exception) place.exception = nullptr; // its memory was another's
    }
    places[nextPlace++ % std::size(places)] = here;
}

std::string placeOf(const std::exception_ptr& error) {
    const void* exception; // the pointer's only content
    static_assert(sizeof error == sizeof exception);
    std::memcpy(&exception, &error, sizeof exception);
    Place found;
    {
        std::lock_guard lock(placesLock);
        for (const Place& place : places) {
            if (place.exception == exception) found = place;
        }
    }
    return found.stack.names();
}

}

// Every exception passes here when it is made and leaves its stack behind, for the report of whoever catches it at
// last: those that are thrown, and those that are only handed on. `__cxa_throw` calls it too.
extern "C" abi::__cxa_refcounted_exception* __cxa_init_primary_exception(void* object, std::type_info* type,
                                                                         void (*destroy)(void*)) noexcept {
    static const auto next =
        reinterpret_cast<decltype(&__cxa_init_primary_exception)>(dlsym(RTLD_NEXT, "__cxa_init_primary_exception"));
    remember(object);
    return next(object, type, destroy);
}

namespace engine {

std::string callStack() { return CallStack::here().names(); }

std::string textOf(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        int status = 0;
        char* name = abi::__cxa_demangle(typeid(e).name(), nullptr, nullptr, &status);
        std::string text = std::string(status == 0 ? name : "exception") + ": " + e.what();
        free(name);
        return text;
    } catch (...) {
        return "exception of an unknown kind";
    }
}

void report(std::exception_ptr error, std::string_view where) {
    std::string place = placeOf(error);
    base::writeLog({base::LogType::Exception, std::string(where) + ": " + textOf(error), place});
}

void reportCurrent(std::string_view where) { report(std::current_exception(), where); }

}
