/*
 * Pins down the numbers behind easing curves, elastic scroll ranges and a running average. The
 * curves are compared at their ends, halfway and against their mirror images. The ranges squeeze a
 * freely dragged position into a margin beyond their border and can turn the result back again;
 * the movable variant adds speed and time to this and lets the position return once it is
 * released. The sampler averages its latest values and keeps the last result when it is emptied.
 */
#include "math/NTweener.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "math/SmoothLinedSampler.h"
#include <gtest/gtest.h>

using namespace PMath;
using engine::Vector2;

TEST(NTweener, BeginsAndEndsWhereItShould) {
    using N = NTweener;
    std::pair<const char*, N::TweenerFunc> curves[] = {
        {"linear", N::linear},
        {"easeIn", N::easeIn},
        {"easeOut", N::easeOut},
        {"easeInOut", N::easeInOut},
        {"clerp", N::clerp},
        {"spring", N::spring},
        {"inQuad", N::easeInQuad},
        {"outQuad", N::easeOutQuad},
        {"inOutQuad", N::easeInOutQuad},
        {"inCubic", N::easeInCubic},
        {"outCubic", N::easeOutCubic},
        {"inOutCubic", N::easeInOutCubic},
        {"inQuart", N::easeInQuart},
        {"outQuart", N::easeOutQuart},
        {"inOutQuart", N::easeInOutQuart},
        {"inQuint", N::easeInQuint},
        {"outQuint", N::easeOutQuint},
        {"inOutQuint", N::easeInOutQuint},
        {"inSine", N::easeInSine},
        {"outSine", N::easeOutSine},
        {"inOutSine", N::easeInOutSine},
        {"inExpo", N::easeInExpo},
        {"outExpo", N::easeOutExpo},
        {"inOutExpo", N::easeInOutExpo},
        {"inCirc", N::easeInCirc},
        {"outCirc", N::easeOutCirc},
        {"inOutCirc", N::easeInOutCirc},
        {"inBounce", N::easeInBounce},
        {"outBounce", N::easeOutBounce},
        {"inOutBounce", N::easeInOutBounce},
        {"inBack", N::easeInBack},
        {"outBack", N::easeOutBack},
        {"inOutBack", N::easeInOutBack},
        {"punch", N::punchTweenerFunc(3)},
        {"inElastic", N::easeInElasticTweenerFunc(1, 1)},
        {"outElastic", N::easeOutElasticTweenerFunc(1, 1)},
        {"inOutElastic", N::easeInOutElasticTweenerFunc(1, 1)},
        {"inPoweredX", N::easeInPoweredXTweenerFunc(3)},
        {"outPoweredX", N::easeOutPoweredXTweenerFunc(3)},
        {"inOutPoweredX", N::easeInOutPoweredXTweenerFunc(3)},
        {"inPoweredLinear", N::easeInPoweredLinearTweenerFunc(3)},
        {"outPoweredLinear", N::easeOutPoweredLinearTweenerFunc(3)},
        {"inOutPoweredLinear", N::easeInOutPoweredLinearTweenerFunc(3)},
    };
    for (auto& [name, curve] : curves) {
        // The wide tolerance is for the exponential curves, which miss their ends by 2^-10 of the
        // way: over a span of 10 that is 0.0098.
        EXPECT_NEAR(curve(2, 12, 0), 2, 0.0101) << name;
        EXPECT_NEAR(curve(2, 12, 1), 12, 0.0101) << name;
        if (std::string_view(name).starts_with("inOut")) EXPECT_NEAR(curve(2, 12, 0.5f), 7, 0.001) << name;
        // "in" and "out" mirror each other
        if (std::string other = std::string("out") + (name + 2); std::string_view(name).starts_with("in")) {
            // Dropping the first two letters turns inQuad into outQuad, but inOutQuad into
            // outOutQuad, which isn't in the table, so the inOut curves find no partner. For
            // inQuad, 0.3 squared is 0.09 and outQuad at 0.7 is 0.91.
            for (auto& [otherName, mirrored] : curves) {
                if (other == otherName) EXPECT_NEAR(curve(0, 1, 0.3f), 1 - mirrored(0, 1, 0.7f), 0.001) << name;
            }
        }
    }
    // clerp takes the short way round: from 350 to 10 it is +20, half of which gives 360, and from
    // 10 to 350 it is -20, giving 0. A half turn keeps its sign. linear runs on past 1, while
    // spring stops there. The powered linear row is 0.5 * (2 * 0.25)^2 * 100 = 12.5.
    std::pair<float, float> values[] = {
        {N::linear(0, 10, 1.5f), 15},
        {N::clerp(350, 10, 0.5f), 360},
        {N::clerp(10, 350, 0.5f), 0},
        {N::clerp(0, 180, 0.5f), 90},
        {N::clerp(0, -180, 0.5f), -90},
        {N::easeInExpo(0, 1, 0), 0.0009765625f},
        {N::easeOutExpo(0, 1, 1), 0.9990234375f},
        {N::easeOutBounce(0, 1, 1), 1},
        {N::spring(0, 1, 1.5f), 1},
        {N::easeInOutPoweredLinear(0, 100, 0.25f, 2), 12.5f},
        {N::easeOutPoweredX(3, 7, 1, 3), 7},
        {N::exp(1, 3, 0.5f, 0), 2},
        {N::exp(0, 3, 0.5f, 2), 1},
        {N::punch(5, 1), 0},
        {N::easeOutBounce(0, 1, 0.5f), 0.765625f},
        {N::easeOutBounce(0, 1, 0.8f), 0.94f},
    };
    int row = 0;
    for (auto [got, expected] : values) EXPECT_FLOAT_EQ(got, expected) << "row " << row++;
    // This is (sqrt(3) - 1) / (3 - 1) / 2 * 100: the first half of the curve, halfway through.
    EXPECT_NEAR(N::easeInOutPoweredX(0, 100, 0.25f, 3), 18.30127f, 0.0001);
}

TEST(SmoothLimitedRange, FollowsLessAndLess) {
    SmoothLimitedRangeFloat range(0, 10, 2, 2);
    // Past the border by d, with margin m, the shown excess is d - d * d / (4 * m). For 13 that is
    // 3 - 9 / 8 = 1.875. At d = 2 * m the whole margin is used up, here at 14, and the curve goes
    // flat.
    std::pair<float, float> pulls[] = {{5, 5},        {10, 10}, {11, 10.875f}, {12, 11.5f},
                                       {13, 11.875f}, {14, 12}, {-1, -0.875f}};
    for (auto [free, shown] : pulls) {
        EXPECT_FLOAT_EQ(range.transUnLimitedToLimited(free), shown);
        EXPECT_NEAR(range.transLimitedToUnLimited(shown), free, 1e-5);
    }
    EXPECT_EQ(range.transUnLimitedToLimited(20), 12);
    // A shown value beyond the margin can't arise from a pull, so it counts as the end of the
    // margin, whose free value is 14.
    EXPECT_EQ(range.transLimitedToUnLimited(13), 14);
    // With no margin the border becomes a hard stop.
    range.OverLimitMarginTop(0);
    EXPECT_EQ(range.transUnLimitedToLimited(20), 10);
    range.RangeTop(-5); // the wrong way round
    EXPECT_FALSE(range.isInside(-2));
    EXPECT_EQ(range.getNearestInsideValue(3), 0);

    SmoothLimitedRangeInt whole(0, 100, 10, 10);
    // Whole numbers don't follow the curve above: they show unchanged up to 120, twice the margin
    // past the top, and stay there. The way back isn't an exact inverse either, as 105 gives 106.
    std::pair<int, int> steps[] = {{105, 105}, {119, 119}, {120, 120}, {130, 120}};
    for (auto [free, shown] : steps) EXPECT_EQ(whole.transUnLimitedToLimited(free), shown);
    EXPECT_EQ(whole.transLimitedToUnLimited(105), 106);
    EXPECT_EQ(whole.transLimitedToUnLimited(119), 120);

    SmoothLimitedRangeVector2 both({0, 0}, {10, 10}, {2, 2}, {2, 2});
    // RangeX hands out the axis itself, so a change made through it shows in the combined range.
    // Afterwards x = 12 is inside and y = 12 is not.
    both.RangeX().RangeTop(20);
    EXPECT_EQ(both.RangeTop(), (Vector2{20, 10}));
    EXPECT_EQ(both.transUnLimitedToLimited({12, 12}), (Vector2{12, 11.5f}));
    EXPECT_FALSE(both.isInside({12, 12}));
    Vector2 moved;
    // The step is applied to the free position: y = 11.5 stands for 12, and 12 - 3 = 9 is inside
    // again and shown as it is. Subtracting from 11.5 directly would give 8.5.
    EXPECT_TRUE(both.calc({12, 11.5f}, {0, -3}, moved));
    EXPECT_EQ(moved, (Vector2{12, 9}));
}

TEST(SmoothLimitedRangeMovable, SnapsBackAtAnyFrameRate) {
    for (int rate : {30, 60}) {
        auto range = SmoothLimitedRangeMovable<float>::create(0, 100, 20, 20, 0, 0.5f);
        float frame = 1.f / static_cast<float>(rate);
        int drag = rate / 5;
        // The drag adds up to 130 at either rate. That is 30 past the top, shown as 30 - 900 / 80
        // = 18.75.
        for (int i = 0; i < drag; ++i) range->update(frame, 130.f / static_cast<float>(drag), false);
        EXPECT_NEAR(range->pos, 118.75f, 0.001) << rate;
        EXPECT_FALSE(range->IsInside());
        // Drops the speed the drag left behind, so that what follows is the return alone.
        range->Speed(0);
        range->update(frame, 0, true); // one free step
        EXPECT_NEAR(range->pos, 118.75f, 0.001);
        for (int i = 0; i < rate / 10; ++i) {
            range->update(frame, 0, true);
            // Frames without any time in between must neither move the position nor advance the
            // return.
            range->update(0, 0, true); // a paused frame
        }
        EXPECT_NEAR(range->pos, 101.86f, 0.005) << rate;
        // Together with the loop above this makes rate / 2 + 1 frames, one more than half a
        // second, after which the position must be exactly on the border.
        for (int i = rate / 10; i < rate / 2 + 1; ++i) range->update(frame, 0, true);
        EXPECT_EQ(range->pos, 100) << rate;
        EXPECT_TRUE(range->IsInside());
    }
}

TEST(SmoothLimitedRangeMovable, GlidesAxisByAxis) {
    auto range = SmoothLimitedRangeMovable<Vector2>::create({0, 0}, {10, 1000}, {2, 2}, {2, 2}, 0.1f, 0.5f);
    range->Speed({100, 100});
    range->update(0.1f, {}, true);
    // One step of 0.1 halves the speed, and the position moves by the new speed: 50 * 0.1 = 5.
    EXPECT_EQ(range->Speed(), (Vector2{50, 50}));
    EXPECT_EQ(range->pos, (Vector2{5, 5}));
    // The push drives x over its border while y goes on gliding. Its steps halve each time, 5 +
    // 2.5 + 1.25 and so on, so y nears 10 without a limit stopping it.
    for (int i = 0; i < 3; ++i) range->update(0.1f, {50, 0}, true);
    auto& axes = dynamic_cast<SmoothLimitedRangeMovableVector2&>(*range);
    EXPECT_FALSE(axes.IsInsideX());
    EXPECT_TRUE(axes.IsInsideY());
    EXPECT_FALSE(range->IsInside());
    for (int i = 0; i < 10; ++i) range->update(0.1f, {}, true);
    EXPECT_EQ(range->pos.x, 10);
    EXPECT_NEAR(range->pos.y, 10, 0.01);

    // Half-life, return time and frame are all 0, and the position must still reach the border
    // instead of turning into NaN.
    auto stuck = SmoothLimitedRangeMovable<float>::create(0, 10, 2, 2, 0, 0);
    stuck->pos = 12;
    for (int i = 0; i < 2; ++i) stuck->update(0, 0, true);
    EXPECT_EQ(stuck->pos, 10);
}

TEST(SmoothLinedSampler, AveragesWhatItHolds) {
    SmoothLinedSamplerFloat sampler(5);
    EXPECT_EQ(sampler.Average(), 0);
    for (float v : {1.f, 2.f, 3.f}) sampler.addSample(v);
    EXPECT_EQ(sampler.Average(), 2);
    for (float v : {4.f, 5.f, 6.f}) sampler.addSample(v);
    // The sixth sample pushes out the first: (2 + 3 + 4 + 5 + 6) / 5 = 4.
    EXPECT_EQ(sampler.Average(), 4);
    sampler.SampleNumMax(3);
    EXPECT_EQ(sampler.CurrentSampleNum(), 3);
    EXPECT_EQ(sampler.Average(), 4);
    sampler.removeAll();
    // Emptying keeps the last average readable until the next sample arrives.
    EXPECT_EQ(sampler.Average(), 4);
    sampler.addSample(7);
    EXPECT_EQ(sampler.Average(), 7);
    // Filling occupies all three places, so the 9 replaces one zero and the average is 9 / 3 = 3.
    sampler.fill(0);
    sampler.addSample(9);
    EXPECT_EQ(sampler.Average(), 3);
    SmoothLinedSamplerInt whole(0); // counts as 1
    whole.addSample(-3);
    EXPECT_EQ(whole.Average(), -3);
    whole.SampleNumMax(2);
    whole.addSample(0);
    // The integer sum -3 / 2 is cut towards zero.
    EXPECT_EQ(whole.Average(), -1);
    // The caller supplies the addition and the scaling; the scale is a float factor, here (1 + 2)
    // * 0.5.
    SmoothLinedSamplerByRambda<double> own(2, std::plus<double>(), [](double a, float b) { return a * b; });
    own.addSample(1);
    own.addSample(2);
    EXPECT_EQ(own.Average(), 1.5);
}
