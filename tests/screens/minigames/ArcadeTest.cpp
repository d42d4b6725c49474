#include "screens/minigames/defense/View.h"
#include "screens/minigames/shooting/Spline2D.h"
#include "screens/minigames/shooting/Units.h"
#include <gtest/gtest.h>

using engine::Vector2;
using Shooting::BezierAnchor2D, Shooting::BezierSpline2D;
using Control = BezierAnchor2D::Control;
using Hands = BezierControlPointMode;

static Vector2 at(const BezierSpline2D& spline, float t) { return spline.GetPoint(t); }

TEST(Arcade, ASplineGivesEachCurveAnEqualShare) {
    engine::Ref<BezierSpline2D> line = new BezierSpline2D;
    line->Reset();
    EXPECT_EQ(at(*line, 0), Vector2(0, 20));
    EXPECT_EQ(at(*line, 2), Vector2(0, 40));
    EXPECT_NEAR(line->CalcDistance(), 20, 0.5);
    EXPECT_NEAR(line->RefarenceProgress(5), 0.25, 0.01);

    line->AddCurve(1);
    EXPECT_EQ(line->CurveCount(), 2);
    EXPECT_EQ(at(*line, 0.5f), Vector2(0, 40)) << "the anchor in the middle";
    EXPECT_EQ(at(*line, 1), Vector2(0, 60));
    line->RemoveCurve(0);
    line->RemoveCurve(0);
    EXPECT_EQ(line->CurveCount(), 1) << "the last one stays";
}

TEST(Arcade, HandsFollowAsTheirAnchorWantsIt) {
    engine::Ref<BezierSpline2D> line = new BezierSpline2D;
    line->Reset();
    line->AddCurve(1);
    line->SetControlPointMode(1, Hands::Mirrored);
    line->SetAnchorPoint(1, Control::LeftHand, {3, 40});
    EXPECT_EQ(line->Anchors()[1].rhand, Vector2(-3, 40));
    line->SetControlPointMode(1, Hands::Aligned);
    line->SetAnchorPoint(1, Control::RightHand, {0, 46});
    EXPECT_EQ(line->Anchors()[1].lhand, Vector2(0, 37)) << "as long as it was";
    line->SetControlPointMode(0, Hands::Mirrored);
    line->SetAnchorPoint(0, Control::LeftHand, {9, 9});
    EXPECT_EQ(line->Anchors()[0].rhand, Vector2(0, 25)) << "an open end is free";

    line->setLoop(true);
    line->SetAnchorPoint(0, Control::Point, {7, 7});
    EXPECT_EQ(line->Anchors().back().point, Vector2(7, 7));
}

TEST(Arcade, TheShipLeansOutsideOfTheMiddleOnly) {
    using Player = Shooting::Unit::ControllerPlayer;
    EXPECT_FLOAT_EQ(Player::calcNextRoll(0, 0.1f, 3, {-1, 0}), -0.3f);
    EXPECT_FLOAT_EQ(Player::calcNextRoll(0.9f, 0.1f, 3, {1, 0}), 1);
    EXPECT_FLOAT_EQ(Player::calcNextRoll(-0.1f, 0.1f, 3, {}), 0);
    const struct { float x, roll, clamped; } cases[] = {{-2, -1, -1}, {-2, 1, 0}, {2, 1, 1}, {2, -1, 0}, {0.5f, 1, 0}};
    for (const auto& each : cases) EXPECT_EQ(Player::clampRoll(each.roll, {each.x, 0}, {}, 2), each.clamped) << each.x;
}

TEST(Arcade, AStraightWayKeepsTwoPoints) {
    std::vector<Vector2> way;
    for (float y = 0; y > -5; --y) Defense::MissileLineRenderer::addPosition(way, {0, y});
    EXPECT_EQ(way, (std::vector<Vector2>{{0, 0}, {0, -4}}));
    for (float x = 1; x < 4; ++x) Defense::MissileLineRenderer::addPosition(way, {x, -4});
    EXPECT_EQ(way, (std::vector<Vector2>{{0, 0}, {0, -4}, {3, -4}}));
}
