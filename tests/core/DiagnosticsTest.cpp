#include "core/Diagnostics.h"
#include "base/Log.h"
#include "core/CrashlyticsReporter.h"
#include "engine/World.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <thread>

using Diagnostics::Error;

TEST(Diagnostics, TheFirstErrorIsReportedFromAnyThread) {
    engine::World world;
    CrashlyticsReporter::EnableReport();
    expectError("no such row");
    std::thread([] { Error::stop("no such row"); }).join();
    EXPECT_TRUE(CrashlyticsReporter::IsEnable());
    world.frame(); // the reporter belongs to the main thread
    EXPECT_FALSE(CrashlyticsReporter::IsEnable());

    // Who has nothing to explain is found all the same.
    expectError("(tests/core/DiagnosticsTest.cpp:" + std::to_string(__LINE__ + 1) + ")");
    Error::stop("");

    Error::assert_(true, "fine");
    expectError("not fine");
    EXPECT_THROW(Error::assert_(false, "not fine"), Diagnostics::SystemError);
}

TEST(Diagnostics, ASectionIsEnteredOnce) {
    using Guard = Diagnostics::CriticalSectionAssert<int>;
    int one = 0, other = 0;
    auto section = Guard::enter(one);
    EXPECT_TRUE(section && Guard::enter(other));
    expectError("クリティカルセクションエラー");
    EXPECT_FALSE(Guard::enter(one));
    section.reset();
    EXPECT_TRUE(Guard::enter(one));
}
