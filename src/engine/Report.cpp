#include "engine/Report.h"
#include "base/Log.h"
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <typeinfo>

namespace {

thread_local void* frames[32];
thread_local int frameCount = 0;

std::string stackText(void* const* frames, int count) {
    std::string text;
    for (int i = 1; i < count; ++i) {
        Dl_info info;
        if (!dladdr(frames[i], &info)) continue;
        if (!info.dli_sname) {
            const char* file = info.dli_fname ? info.dli_fname : "?";
            char place[64];
            snprintf(place, sizeof place, "+0x%zx",
                     size_t(static_cast<char*>(frames[i]) - static_cast<char*>(info.dli_fbase)));
            text += std::string("  ") + file + place + "\n";
            continue;
        }
        int status = 0;
        char* name = abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status);
        text += std::string("  ") + (status == 0 ? name : info.dli_sname) + "\n";
        free(name);
    }
    return text;
}
std::string stackText() { return stackText(frames, frameCount); } // of the last throw

}

// Every throw passes here on its way to the C++ runtime and leaves its stack behind, for the report of whoever catches
// it at last.
extern "C" void __cxa_throw(void* object, std::type_info* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, std::type_info*, void (*)(void*));
    static const Throw next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    frameCount = backtrace(frames, 32);
    next(object, type, destroy);
    __builtin_unreachable();
}

namespace engine {

std::string callStack() {
    void* here[32];
    return stackText(here, backtrace(here, 32));
}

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
    std::string text = textOf(error); // throws again, which is no new place
    base::writeLog({base::LogType::Exception, std::string(where) + ": " + text, stackText()});
}

void reportCurrent(std::string_view where) {
    std::string stack = stackText();
    std::string text = textOf(std::current_exception());
    base::writeLog({base::LogType::Exception, std::string(where) + ": " + text, stack});
}

}
