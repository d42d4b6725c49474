/*
 * Tests everything that turns time into a moving value: tweens, normalized timers, progress and
 * faders. The world's clock is moved by hand, and hear() gathers what a stream sends, so the tests
 * can check the steps, the exact last value and the end of the stream.
 */
#include "math/NTween.h"
#include "core/time/NormalizedTimer.h"
#include "core/time/ProgressValue.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "math/ValueFader.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace PMath;
using engine::Stream;

namespace {

struct Tween : testing::Test {
    // The subscription may be dropped without ending it; only dispose() does that. The list is
    // held by reference and must outlive the stream, and ended is shared by all streams heard in a
    // test.
    template <typename T>
    engine::Subscription hear(const Stream<T>& stream, std::vector<T>& values) {
        // Reset before subscribing, since a stream of no length ends within the subscribe call.
        ended = false;
        return stream.subscribe([&](const T& value) { values.push_back(value); }, {}, [&] { ended = true; });
    }
    engine::World world;
    bool ended = false;
};

}

TEST_F(Tween, RisesInEvenStepsAndEndsWithTheTarget) {
    world.frame();
    for (int hour = 0; hour < 10; ++hour) world.frame(3600); // floats would step by 4 ms here
    std::vector<float> values;
    hear(NTween::tweenAsObservable(0.1f, 0, 1, NTweener::linear), values);
    world.frames(12);
    EXPECT_TRUE(ended);
    ASSERT_GE(values.size(), 8u);
    EXPECT_EQ(values.back(), 1);
    // A tenth of a second is six frames, so each step is a sixth. The last two differences are
    // left out because the end is cut to the target.
    for (size_t i = 1; i + 2 < values.size(); ++i) EXPECT_NEAR(values[i] - values[i - 1], 1 / 6., 0.001) << i;
}

TEST_F(Tween, EndsExactlyWhateverTheEasing) {
    struct Case {
        float duration;
        // Durations of zero or less must not lead to a division that gives NaN, and easeOutExpo by
        // its usual formula only comes close to 1, so the target has to be sent explicitly.
        NTweener::TweenerFunc ease;
    } cases[] = {{0, NTweener::linear}, {-1, NTweener::linear}, {0.05f, NTweener::easeOutExpo}};
    for (auto& c : cases) {
        std::vector<engine::Vector3> values;
        hear(NTween::tweenVector3AsObservable(c.duration, {1, 2, 3}, {4, 5, 6}, c.ease), values);
        world.frames(8);
        EXPECT_TRUE(ended);
        ASSERT_FALSE(values.empty());
        EXPECT_EQ(values.back().z, 6);
        for (auto& v : values) EXPECT_FALSE(std::isnan(v.x));
    }
    std::vector<engine::Colour> colours;
    hear(NTween::tweenPingPongColorAsObservable(0.2f, {0, 0, 0, 0}, {1, 1, 1, 1}, NTweener::linear), colours);
    // Twenty frames are a third of a second, so the 0.2 seconds cover the way up and back. The
    // peak must be sent exactly, even if no frame falls on it.
    world.frames(20);
    EXPECT_TRUE(ended);
    float highest = 0;
    for (auto& c : colours) highest = std::max(highest, c.a);
    EXPECT_EQ(highest, 1);
    EXPECT_EQ(colours.back().a, 0);
}

TEST_F(Tween, FallsSilentWhenNobodyWantsIt) {
    std::vector<float> values, bound, own;
    auto subscription = hear(NTween::tweenRateAsObservable(1), values);
    engine::Object* object = engine::Object::create("Target");
    hear(NTween::tweenRateAsObservable(1).bindTo(*object), bound);
    double clock = 5;
    // This tween reads its own clock, so the frames of the world only make it look again: at 5 it
    // stays at 0, and at 5.5 it has reached 0.5.
    hear(NTween::tweenRateAsObservable(1, [&] { return clock; }), own);
    world.frames(3);
    EXPECT_EQ(own.back(), 0); // its clock stands
    clock = 5.5;
    subscription.dispose();
    engine::destroyNow(object);
    // Counted after the dispose and the destruction, so any value that arrives later shows as a
    // difference.
    size_t heard = values.size(), heardBound = bound.size();
    world.frames(100);
    EXPECT_EQ(values.size(), heard);
    EXPECT_EQ(bound.size(), heardBound);
    EXPECT_EQ(own.back(), 0.5f);
    clock = 7;
    world.frame();
    EXPECT_TRUE(ended);
}

TEST_F(Tween, NormalizedTimersReachOne) {
    std::vector<float> values;
    hear(Timer::NormalizedTimer::interval(0), values);
    EXPECT_TRUE(ended);
    EXPECT_EQ(values, std::vector<float>{1});
    values.clear();
    // With no time to rise it starts at 1 and falls for a quarter of a second. Sorted in reverse
    // means that it never rises in between.
    hear(Timer::NormalizedTimer::pingPong(0, 0.25f), values);
    world.frames(20);
    EXPECT_TRUE(ended);
    EXPECT_EQ(values.front(), 1);
    EXPECT_EQ(values.back(), 0);
    EXPECT_TRUE(std::is_sorted(values.rbegin(), values.rend()));
}

TEST_F(Tween, ProgressMovesEvenly) {
    engine::Time::setTargetFrameRate(60);
    auto progress = std::make_shared<Timer::ProgressValue>(100, 5);
    std::vector<double> values;
    hear(progress->start(), values);
    world.frames(2);
    EXPECT_EQ(values.back(), 0);
    // 50 of 100 makes the target 0.5, so halfway through the move the value is near 0.25.
    progress->update(50);
    world.frames(12); // half of the 0.4 s that a move takes
    EXPECT_NEAR(values.back(), 0.25, 0.02);
    world.frames(14);
    EXPECT_EQ(values.back(), 0.5);
    EXPECT_EQ(progress->ValueProperty().value(), 0.5);
    // The negative amount must not hold back the end: updateLimit(true) still brings the value to
    // 1 within two frames.
    progress->update(-1000);
    progress->updateLimit(true);
    progress.reset(); // the stream goes on
    world.frames(2);
    EXPECT_EQ(values.back(), 1);
    EXPECT_TRUE(ended);

    // A target of 60 frames and a factor of 2 give 2 / 60. If the first argument is 0 the result
    // is a tiny step and not 0, unless the last argument is true.
    EXPECT_EQ(Timer::Statics::fixedDeltaTCore(0.5f, 2, false), 2 / 60.f);
    EXPECT_EQ(Timer::Statics::fixedDeltaTCore(0, 2, false), 1e-15f);
    EXPECT_EQ(Timer::Statics::fixedDeltaTCore(0, 2, true), 0);
    engine::Time::setTargetFrameRate(-1);
    // With a target rate of -1 the step falls back to a thirtieth of a second.
    EXPECT_EQ(Timer::Statics::fixedDeltaTCore(9, 1, false), 0.033333335f);
}

TEST_F(Tween, FadersRiseHoldAndFall) {
    ValueFader fader;
    auto run = [&](int frames) {
        std::string out;
        for (int i = 0; i < frames; ++i) {
            // The world moves first, since the fader takes the passed time from its clock. The
            // result lists the ratio in percent after each quarter of a second.
            world.frame(0.25);
            fader.update();
            out += std::to_string(std::lround(fader.Ratio() * 100)) + " ";
        }
        return out;
    };
    // The arguments are the seconds to rise, to hold and to fall: four steps up, no pause, four
    // steps down.
    fader.play(1, 0, 1);
    EXPECT_EQ(run(8), "25 50 75 100 75 50 25 0 ");
    EXPECT_FALSE(fader.IsRunning());
    fader.play(0, 0, 0);
    EXPECT_FALSE(fader.IsRunning());
    // Without a rise the ratio is 1 at once, before any update. Half a second of hold gives two
    // steps of 100 before it falls.
    fader.play(0, 0.5f, 1);
    EXPECT_EQ(fader.Ratio(), 1);
    EXPECT_EQ(run(4), "100 100 75 50 ");
    // Starts from the 50 where the last run was broken off, not from 0, and still takes the full
    // half second: 75, then 100.
    fader.play(0.5f, 1, 1);
    EXPECT_EQ(run(2), "75 100 ");
}
