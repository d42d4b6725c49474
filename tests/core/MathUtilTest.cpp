#include "core/MathUtil.h"
#include <gtest/gtest.h>

using engine::Quaternion;
using engine::Vector3;
using Ease = MathUtil::EaseType;

TEST(MathUtil, EasesHalfWay) {
    const std::pair<Ease, float> cases[] = {{Ease::EaseIn, 0.25f},       {Ease::EaseOut, 0.75f},
                                            {Ease::EaseInOut, 0.5f},     {Ease::EaseOutIn, 0.5f},
                                            {Ease::EaseInCubic, 0.125f}, {Ease::EaseOutCubic, 0.875f}};
    for (auto [type, half] : cases) {
        EXPECT_FLOAT_EQ(MathUtil::easeRatio(type, 0.5f), half);
        EXPECT_FLOAT_EQ(MathUtil::easeRatio(type, 1), 1);
    }
    EXPECT_EQ(MathUtil::intToEaseType(7), Ease::Linear);
}

TEST(MathUtil, AimsWhereTheTargetWillBe) {
    struct Case {
        float ps;
        Vector3 target, way;
        float ts;
        bool hits;
        Vector3 at;
    } cases[] = {
        {5, {0, 0, 10}, {1, 0, 0}, 0, true, {0, 0, 10}},
        {5, {0, 0, 4}, {1, 0, 0}, 3, true, {3, 0, 4}},
        {5, {0, 0, 10}, {0, 0, -1}, 5, true, {0, 0, 5}},
        {5, {0, 0, 10}, {1, 0, 0}, 5, false, {}}, // as fast, and across the line of sight
        {1, {0, 0, 10}, {1, 0, 0}, 5, false, {}},
        {0, {0, 0, 10}, {1, 0, 0}, 1, false, {}},
    };
    for (auto& c : cases) {
        Vector3 q(9, 9, 9);
        EXPECT_EQ(MathUtil::CalcDeviationPosition(q, {}, c.ps, c.target, c.way, c.ts), c.hits);
        EXPECT_LT(distance(q, c.at), 0.0001f);
    }
}

TEST(MathUtil, FindsWhatLiesBesideAndBehind) {
    const Quaternion right = Quaternion::euler(0, 90, 0); // a looks along x
    Vector3 cross;
    EXPECT_FALSE(MathUtil::isOverOrthogonalLineXZ({1, 5, 1}, right, {3, 0, 2}, cross));
    EXPECT_EQ(cross, Vector3(1, 5, 1));
    EXPECT_TRUE(MathUtil::isOverOrthogonalLineXZ({1, 5, 1}, right, {-2, 0, 3}, cross));
    EXPECT_EQ(cross, Vector3(-2, 5, 1));
    EXPECT_EQ(MathUtil::getSideForwardCornerXZ({1, 5, 1}, right, {-2, 0, 3}), Vector3(1, 5, 3));
    EXPECT_FLOAT_EQ(MathUtil::CalcAngle({0, 0, 1}, {1, 0, 0}), 90);
    EXPECT_FLOAT_EQ(MathUtil::CalcAngle({0, 0, 1}, {-1, 0, 0}), -90);
    EXPECT_EQ(MathUtil::deltaCone(5), MathUtil::deltaCone(1));
    EXPECT_EQ(MathUtil::wingForm(-1), Vector3());
}

TEST(MathUtil, CustomEaseRisesStaysAndFalls) {
    MathUtil::CustomEase ease;
    ease.setup(Ease::Linear, Ease::Linear, 0.5f, 1, 0.5f);
    using Phase = MathUtil::CustomEase::Phase;
    Phase phase;
    EXPECT_FLOAT_EQ(ease.update(0.25f, phase), 0.67f * 0.5f);
    for (Phase expected : {Phase::Keep, Phase::Keep, Phase::Out, Phase::Finish}) {
        ease.update(0.5f, phase);
        EXPECT_EQ(phase, expected);
    }
    EXPECT_EQ(ease.update(0, phase), 0);
}
