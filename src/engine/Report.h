#pragma once
#include <exception>
#include <string>
#include <string_view>

namespace engine {

// An exception that nobody caught ends one call only: it is written to the log with the place where it was thrown.
void report(std::exception_ptr error, std::string_view where);
void reportCurrent(std::string_view where); // from within a catch block
std::string textOf(std::exception_ptr error);
std::string callStack(); // of who calls this, a function a line

template <class F>
void guarded(std::string_view where, F&& call) {
    try {
        call();
    } catch (...) {
        reportCurrent(where);
    }
}

}
