/*
 * Checks the golf game from the two taps to the flight of the ball. The taps set power and spin in
 * PlayPrm, which gives a score and a share that ScoreEvaluation turns into a rank; EffectPrm makes
 * the launch from drive and rank, and Ball::offset() tells where the ball is after a time.
 */
#include "screens/minigames/golf/Course.h"
#include "screens/minigames/golf/Drives.h"
#include <gtest/gtest.h>

using namespace Scenario::MiniGame::TapAction::DrivingContest;

static PlayPrm makeDrive() {
    PlayPrm drive;
    drive.setup(300, 2, 1.2f, {0.85f, 0.95f}, 0.5f, 1);
    // The upper end of a range still belongs to it: 0.3 has grade 0 and 0.31 has grade 1. Powers
    // from 0.85 to 0.95 are above them all with grade 3.
    drive.GaugeRange = {engine::Vector2{0, 0.3f}, {0.3f, 0.6f}, {0.6f, 1}};
    drive.SpinMarker = {engine::Vector2{0.5f, 0.2f}, {0.5f, 0.1f}, {0.5f, 0}};
    return drive;
}

TEST(Golf, TwoTapsMakeScoreAndRank) {
    ScoreEvaluation ranks;
    for (int rank = 0; rank < 7; ++rank) ranks.setup(rank, 0.1f + 0.2f * float(rank));
    const struct {
        float power, spin;
        int powerGrade, spinGrade;
        float score;
        int rank;
    } cases[] = {
        {0.8f, 0.6f, 2, 1, 216, 3}, {0.95f, 0.5f, 3, 1, 360, 4}, {0.96f, 0.5f, 2, 1, 288, 4},
        {0.3f, 0.5f, 0, 1, 90, 1},  {0.31f, 0.5f, 1, 1, 93, 1},  {0, 0.5f, -1, 1, 0, 0},
        {0.2f, 0.9f, 0, -1, 36, 0}, {0.5f, 0.3f, 1, -1, 120, 1},
    };
    // The score is 300 times power, less the distance of the spin from 0.5: 300 * 0.8 * 0.9 = 216.
    // That is 0.72 of 300, between 0.7 for rank 3 and 0.9 for rank 4. In the best range power
    // counts as full and brings 1.2 times as much, 360.
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.power) + " " + std::to_string(each.spin));
        PlayPrm drive = makeDrive();
        EXPECT_EQ(drive.calcPowerGaugeRank(each.power), each.powerGrade);
        EXPECT_EQ(drive.IsPowerHighRank, each.powerGrade >= 2);
        EXPECT_EQ(drive.calcSpinGaugeRank(each.spin), each.spinGrade);
        drive.setPowerValue(each.power);
        drive.SpinValue = each.spin;
        EXPECT_NEAR(drive.calcScore(), each.score, 0.01);
        EXPECT_EQ(ranks.getRank(drive.Evaluation), each.rank);
    }
}

TEST(Golf, SpinTurnsTheLaunchAwayAndTheWindBack) {
    PlayPrm drive = makeDrive();
    drive.SpinValue = 1;
    EffectPrm launch;
    launch.setupPlayPrm(drive, 4);
    EXPECT_NEAR(launch.AzimuthAngle, 10, 0.001);
    EXPECT_EQ(launch.flight.InitialVelocity, 300);
    EXPECT_NEAR(PlayPrm::getSpin2WindDirDeg(1), 90, 0.001);
    EXPECT_FALSE(launch.isFore);
    launch.setupPlayPrm(drive, 0);
    EXPECT_TRUE(launch.isFore);
    // Rank 0 goes far astray, to either side.
    EXPECT_GE(std::abs(launch.AzimuthAngle), 27);
    EXPECT_FALSE(launch.setupShotPrm(4, {}));
}

TEST(Golf, TheBallSlowsDownAndGoesWithTheWind) {
    const engine::Vector3 calm = Ball::offset({{20, 0, 0}, 100, 6}, 1);
    EXPECT_NEAR(calm.x, 0, 0.001);
    EXPECT_NEAR(calm.y, 29.3, 0.05);
    // Without slowing down the ball would come to 100 * cos 20°, about 94.
    EXPECT_NEAR(calm.z, 88.7, 0.2);
    EXPECT_NEAR(Ball::offset({{20, 0, 0}, 100, 6, 50, 1.5707964f}, 5).x, 60, 0.5);
    EXPECT_EQ(Ball::offset({{20, 0, 0}, 100, 6}, 0), engine::Vector3());
}
