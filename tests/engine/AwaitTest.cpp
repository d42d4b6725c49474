/*
 * Steps a routine by hand around a condition that turns true late: three steps keep it waiting,
 * the fourth runs it to its end.
 */
#include "engine/Await.h"
#include <gtest/gtest.h>

using engine::Routine;

static Routine wait(const bool* isThere, int* passed) {
    co_await engine::when([isThere] { return *isThere; });
    ++*passed;
}

TEST(Await, ARoutineThatIsSteppedByHandWaitsForTheAnswerToo) {
    bool isThere = false;
    int passed = 0;
    Routine routine = wait(&isThere, &passed);
    for (int i = 0; i < 3; i++) EXPECT_TRUE(routine.step());
    EXPECT_EQ(passed, 0);
    isThere = true;
    EXPECT_FALSE(routine.step());
    EXPECT_EQ(passed, 1);
}
