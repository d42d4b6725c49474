/*
 * Checks that log lines of several threads are held until the next frame and then reach
 * subscribers on the main thread.
 */
#include "engine/machine/LogLines.h"
#include "engine/World.h"
#include <gtest/gtest.h>
#include <thread>

TEST(LogLines, ComeOnTheMainThreadAtTheNextFrame) {
    engine::World world;
    std::string heard;
    auto hear = engine::logLines().subscribe([&](const base::LogLine& line) {
        EXPECT_TRUE(engine::Dispatcher::isMainThread());
        heard += line.text + " ";
    });
    base::log("a");
    // Joined at once, so that "b" surely comes after "a".
    std::thread([] { base::logWarning("b"); }).join();
    EXPECT_EQ(heard, "");
    world.frame();
    EXPECT_EQ(heard, "a b ");
    base::log("c");
    // "c" was logged before this but not yet delivered, and is dropped too.
    hear.dispose();
    base::log("d");
    world.frame();
    EXPECT_EQ(heard, "a b ");
}
