/*
 * Runs worlds through frames of chosen lengths and compares the clocks and the number of fixed
 * updates with exact expectations. Each test makes its own World, whose frames move the static
 * Time.
 */
#include "engine/Time.h"
#include "engine/Component.h"
#include "engine/Object.h"
#include "engine/World.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>

using namespace engine;

namespace {
struct Steps : Component {
    int count = 0;
    void eachFixedUpdate() override { ++count; }
};
}

TEST(Time, FixedStepsFollowTheDisplay) {
    const struct {
        const char* what;
        // Both lists repeat independently: {0.5} with {1, 0} means that every second half-length
        // frame brings a step.
        std::vector<double> frames; // in sixtieths of a second, over and over
        float scale;
        std::vector<int> steps;
    } cases[] = {
        {"60 frames a second, not quite even", {1.1, 0.9, 1.3, 0.7, 0.8, 1.2}, 1, {1}},
        {"120 frames a second", {0.5}, 1, {1, 0}},
        {"30 frames a second", {2}, 1, {2}},
        {"half speed", {1}, 0.5f, {1, 0}},
        {"paused", {1}, 0, {0}},
    };
    for (const auto& c : cases) {
        World world;
        auto* steps = Object::create("o")->add<Steps>();
        // Lets the component start before anything is counted.
        world.frame();
        Time::setTimeScale(c.scale);
        for (size_t i = 0; i < 600; ++i) {
            steps->count = 0;
            world.frame(c.frames[i % c.frames.size()] / 60);
            ASSERT_EQ(steps->count, c.steps[i % c.steps.size()]) << c.what << ", frame " << i;
        }
    }
}

TEST(Time, ClocksStayExactForTenHours) {
    World world;
    const double jitter[] = {0.25, 0.1, 0.4};
    // The three lengths average 0.25 s, so 144000 frames make 36000 s.
    for (int i = 0; i < 144000; ++i) world.frame(jitter[i % 3]);
    EXPECT_NEAR(Time::time(), 36000, 1e-6);
    EXPECT_NEAR(Time::unscaledTime(), 36000, 1e-6);
    // Fixed time moves in whole steps and may be half of one away.
    EXPECT_NEAR(Time::fixedTime(), 36000, 1.0 / 120 + 1e-6);
    Time::setCaptureRate(50);
    // At 50 frames a second each counts as 0.02 s, whatever length is passed: one second in all.
    world.frames(50, 3);
    EXPECT_NEAR(Time::time(), 36001, 1e-6);
    EXPECT_EQ(Time::frame(), 144050);
}

// Shaders get it as a float, which must stay fine enough for them.
TEST(Time, OfAScenePassesInRounds) {
    constexpr double Round = 1200 * std::numbers::pi;
    World world;
    Time::setTimeScale(100);
    const double before = Time::time() - Time::sceneTime();
    // 37 * 100 = 3700 is still below 1200 pi, about 3770; the next frame reaches 3800 and one
    // round is taken off.
    world.frames(37, 1);
    EXPECT_NEAR(Time::sceneTime(), Time::time() - before, 1e-6);
    world.frame(1);
    EXPECT_NEAR(Time::sceneTime(), Time::time() - before - Round, 1e-6);
}
