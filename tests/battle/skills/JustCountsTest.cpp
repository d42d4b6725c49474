/*
 * Feeds numbers to registered steps and checks which updates count as crossings. Each step has an
 * id and flags; update() hands over the current number, and checkCondition(), asked with the same
 * id and flags, tells whether that latest update made the crossing. So each question has to come
 * before the next update.
 */
#include "battle/skills/JustCounts.h"
#include <gtest/gtest.h>

using UnitCtrl::Skill::JustCounts;

// A step, the numbers that it is fed, and which of them are crossings.
TEST(JustCounts, TellTheUpdateInWhichAStepIsCrossed) {
    struct Case {
        const char* name;
        JustCounts::Step step;
        std::vector<int> fed, crossings;
    };
    // A step without repeat needs the number to go back first: 45, then 52 crosses 50 anew. A
    // repeating 2 comes every three numbers: 2, 5, 8. With flagNum 3, the bits of 5 (binary 101)
    // pick places 0 and 2 of each three. 3 is place 0 again, which counts after a second 2 but not
    // straight after the crossing at 2.
    for (const Case& c : std::initializer_list<Case>{
             {"upwards", {.value = 50}, {40, 55, 60, 45, 52}, {55, 52}},
             {"downwards", {.value = 30, .isLess = true}, {50, 20, 10, 40, 25}, {20, 25}},
             {"below from the start", {.value = 2, .isLess = true}, {0, 1, 2}, {0}},
             {"again and again", {.value = 2, .isRepeat = true}, {0, 1, 2, 3, 4, 5, 6, 7, 8}, {2, 5, 8}},
             {"each increase", {.value = 0, .isRepeat = true, .isOmitFirst = true}, {0, 1, 1, 2}, {1, 2}},
             {"places 0 and 2 of three", {.value = 5, .isRepeat = true, .flagNum = 3}, {0, 0, 1, 2, 2, 3}, {0, 2, 3}},
             {"no crossing right after another", {.value = 5, .isRepeat = true, .flagNum = 3}, {0, 1, 2, 3}, {0, 2}},
             {"every use",
              {.value = 1, .isRepeat = true, .flagNum = 1, .isOmitFirst = true},
              {0, 1, 1, 2, 2, 3},
              {1, 2, 3}},
         }) {
        JustCounts counts;
        JustCounts::Step step = c.step;
        step.idNumber = 7;
        counts.addCountData(step);
        // If this 99 replaced the first value, "downwards" would already report 50.
        counts.addCountData({.value = 99,
                             .idNumber = 7,
                             .isLess = step.isLess,
                             .isRepeat = step.isRepeat,
                             .flagNum = step.flagNum}); // the first one counts
        std::vector<int> crossings;
        for (int value : c.fed) {
            counts.update(value, false);
            if (counts.checkCondition(7, step.isLess, step.isRepeat, step.flagNum > 0)) crossings.push_back(value);
        }
        EXPECT_EQ(crossings, c.crossings) << c.name;
        EXPECT_FALSE(counts.checkCondition(8, step.isLess, step.isRepeat, step.flagNum > 0)) << c.name;
    }
}

TEST(JustCounts, SeeAUseBetweenTwoUpdatesOnce) {
    JustCounts uses;
    uses.addCountData({.value = 1, .idNumber = 1});
    uses.update(0, false);
    uses.update(1, true);
    EXPECT_TRUE(uses.checkCondition(1, false, false, false));
    uses.update(1, false);
    EXPECT_FALSE(uses.checkCondition(1, false, false, false));
    // After the reset, the first update counts again, although the number was 1 all along.
    uses.onRetryReset();
    uses.update(1, false);
    EXPECT_TRUE(uses.checkCondition(1, false, false, false));
}

TEST(JustCounts, TakeSeconds) {
    JustCounts dash;
    dash.addCountData(1.5f, 1500, false);
    // 0 was passed updates ago, so at 1.5 it is no longer news.
    dash.addCountData(0.f, 0, false);
    for (float seconds : {0.0f, 1.4f}) dash.update(seconds, false);
    EXPECT_FALSE(dash.checkCondition(1500, false, false, false));
    dash.update(1.5f, false);
    EXPECT_TRUE(dash.checkCondition(1500, false, false, false));
    EXPECT_FALSE(dash.checkCondition(0, false, false, false));
}
