/*
 * Checks that an error report carries the stack of the place where the error arose, not of the
 * place that reported it. Each case fails in one way, a log listener keeps the stack of the logged
 * line, and the test looks for function names in it.
 */
#include "engine/Report.h"
#include "base/Log.h"
#include "engine/StackNames.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <thread>

namespace {

// Inlined, it would have no frame of its own to be named in the stack.
[[gnu::noinline]] void throwsDeepInside() { throw std::runtime_error("a fault on purpose"); }
[[gnu::noinline]] void throwsSomethingElse() { throw std::logic_error("caught"); }

[[gnu::noinline]] std::exception_ptr makesDeepInside() {
    return std::make_exception_ptr(std::runtime_error("a fault on purpose"));
}

[[gnu::noinline]] engine::CallStack keptDeepInside() { return engine::CallStack::here(); }
// Adding to the result leaves work after the call, so it can't be a tail call that drops this
// frame.
[[gnu::noinline]] std::string namedDeepInside() { return engine::callStack() + "."; }

std::exception_ptr caught(void (*call)()) {
    try {
        call();
    } catch (...) {
        return std::current_exception();
    }
    return nullptr;
}

}

TEST(Report, NamesTheFunctionThatThrew) {
    std::string stack;
    int lines = 0;
    base::LogListener listener([&](const base::LogLine& line) {
        stack = line.stack;
        ++lines;
    });
    struct Case {
        const char* what;
        std::function<void()> run;
    } cases[] = {
        {"at once", [] { engine::guarded("a call", throwsDeepInside); }},
        {"after others",
         [] {
             // The later error must not replace the stack kept for the first.
             std::exception_ptr first = caught(throwsDeepInside), second = caught(throwsSomethingElse);
             engine::report(first, "a call");
         }},
        {"made, but never thrown",
         [] {
             caught(throwsSomethingElse);
             engine::report(makesDeepInside(), "a call");
         }},
        {"on another thread",
         [] {
             std::exception_ptr error;
             std::thread([&] { error = caught(throwsDeepInside); }).join();
             engine::report(error, "a call");
         }},
    };
    for (auto& c : cases) {
        lines = 0;
        expectError("a call: std::runtime_error: a fault on purpose");
        c.run();
        EXPECT_EQ(lines, 1) << c.what;
        // The part of the name that throwsDeepInside and makesDeepInside share.
        EXPECT_NE(stack.find("sDeepInside"), std::string::npos) << c.what << "\n" << stack;
        EXPECT_EQ(stack.find("throwsSomethingElse"), std::string::npos) << c.what;
    }
}

TEST(Report, StacksBeginWithWhoAsked) {
    const engine::CallStack kept = keptDeepInside();
    // Just the first line is searched, as the asker must be on top.
    for (const auto& [names, who] : {std::pair(kept.names(), "keptDeepInside"), {namedDeepInside(), "namedDeepInside"}})
        EXPECT_NE(names.substr(0, names.find('\n')).find(who), std::string::npos) << names;
}
