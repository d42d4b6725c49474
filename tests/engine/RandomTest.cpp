/*
 * Seeds the one shared generator, then checks that draws repeat, keep to their range and spread
 * evenly.
 */
#include "engine/Random.h"
#include <gtest/gtest.h>
#include <map>

using engine::Random;

TEST(Random, RunsTheSameAfterTheSameSeed) {
    const auto run = [](uint32_t seed) {
        Random::seed(seed);
        std::vector<int> drawn;
        for (int i = 0; i < 20; i++) {
            drawn.push_back(Random::range(0, 1000));
        }
        return drawn;
    };
    EXPECT_EQ(run(0), run(0));
    EXPECT_NE(run(0), run(1));
}

TEST(Random, DrawsWholeNumbersBelowTheUpperEndEvenly) {
    Random::seed(7);
    std::map<int, int> times;
    for (int i = 0; i < 6000; i++) {
        times[Random::range(-1, 2)]++;
    }
    ASSERT_EQ(times.size(), 3u);
    for (const auto& [number, count] : times) {
        EXPECT_GE(number, -1);
        EXPECT_LT(number, 2);
        // Three numbers share 6000 draws, so about 2000 each.
        EXPECT_NEAR(count, 2000, 200);
    }
    EXPECT_EQ(Random::range(4, 4), 4);
    // The span of 2^32 - 1 doesn't fit an int.
    const int whole = Random::range(INT_MIN, INT_MAX); // no overflow
    EXPECT_LT(whole, INT_MAX);
}

TEST(Random, StaysWithinAFloatRangeAndTurnsEveryWay) {
    Random::seed(7);
    engine::Vector3 sum{};
    for (int i = 0; i < 4000; i++) {
        const float drawn = Random::range(-0.25f, 0.5f);
        ASSERT_GE(drawn, -0.25f);
        ASSERT_LE(drawn, 0.5f);
        const auto direction = Random::direction();
        ASSERT_NEAR(direction.length(), 1, 1e-4f);
        sum = sum + direction + Random::rotation() * engine::Vector3{0, 0, 1};
    }
    // 8000 unit vectors are added up. Spread evenly they nearly cancel, to a length of about 89,
    // or 0.02 after the division; a leaning to one side would add up instead.
    EXPECT_LT(sum.length() / 4000, 0.08f);
}
