/*
 * Checks what listeners hear when they write lines themselves, end themselves or are called from
 * several threads, and that a test can announce an error it causes.
 */
#include "base/Log.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <thread>

using namespace base;

TEST(Log, ListenersMayWriteAndEndThemselves) {
    std::vector<std::string> heard;
    std::unique_ptr<LogListener> once;
    LogListener all([&](const LogLine& line) {
        heard.push_back("all " + line.text);
        if (line.text == "a") log("from within");
    });
    once = std::make_unique<LogListener>([&](const LogLine& line) {
        auto own = std::string("once ");
        // The callable still uses its captures after this, so the log must keep it alive until the
        // call returns.
        once.reset();
        heard.push_back(own + line.text);
    });
    log("a");
    log("b");
    // The first listener isn't called again for the line it writes itself. The second hears that
    // line before a and ends, so a never reaches it.
    EXPECT_EQ(heard, (std::vector<std::string>{"all a", "once from within", "all b"}));
}

TEST(Log, ManyThreadsMayWrite) {
    // A plain int is enough only if the log calls the listener for one line at a time; 4 threads
    // with 50 lines each make 200.
    int heard = 0;
    {
        LogListener listener([&](const LogLine& line) { heard += line.type == LogType::Warning; });
        std::vector<std::thread> threads;
        for (int i = 0; i < 4; ++i) {
            threads.emplace_back([] {
                for (int n = 0; n < 50; ++n) logWarning("busy");
            });
        }
        for (auto& thread : threads) thread.join();
    }
    logWarning("nobody hears this");
    EXPECT_EQ(heard, 200);
}

TEST(Log, ATestFailsOnAnErrorThatItDidntExpect) {
    expectError("on purpose");
    logError("an error on purpose");
}
