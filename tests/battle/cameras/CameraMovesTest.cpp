/*
 * Checks the numbers behind the battle cameras. A line of text is parsed into a step, calcMove()
 * turns a step and a share from 0 to 1 into a camera position, and a list of shakes becomes an
 * offset for a given time. Positions are compared by their distance, so small rounding errors
 * pass.
 */
#include "battle/cameras/FollowupCamera.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "engine/Object.h"
#include "engine/World.h"
#include <gtest/gtest.h>

using engine::Vector3;
using Step = LiveCameraData;

static void expectNear(Vector3 a, Vector3 b) {
    EXPECT_NEAR(engine::distance(a, b), 0, 1e-4) << a.x << " " << a.y << " " << a.z;
}

TEST(LiveCamera, ReadsAStepInBothLengths) {
    for (const char* text : {"[0,1.5,-3,0,30,10,0,0,1,0]", " 0, 1.5 ,-3,0,30,10,0,0,1,0"}) {
        const Step step = Step::convertStringToData(text);
        expectNear(step.targetPosition, {0, 1.5f, -3});
        expectNear(step.targetLookAtOffset, {0, 1, 0});
        EXPECT_EQ(step.transitionTime, 30);
        EXPECT_EQ(step.waitTime, 10);
        EXPECT_EQ(step.cameraType, Step::CameraType::In);
        EXPECT_TRUE(step.isInterpolateLookAt);
        EXPECT_EQ(step.shakeType, Step::ShakeType::None);
    }
    // The 16 fields that two longer lines share: 10 more make 26, 5 more make 21. Both lengths are
    // valid, as is the short one of 10.
    const std::string whole = "[1,2,3,4,5,6,2,7,8,9,1,90,5,3,0,1";
    const Step turning = Step::convertStringToData(whole + ",0,5,6,1,20,2,1,Sight,3,60]");
    EXPECT_EQ(turning.moveMode, Step::MoveMode::Turnning);
    EXPECT_EQ(turning.cameraType, Step::CameraType::Loop);
    EXPECT_FALSE(turning.isInterpolateLookAt);
    EXPECT_EQ(turning.shakeForce, engine::Vector2(5, 6));
    EXPECT_EQ(turning.shakeTime, 20);
    EXPECT_EQ(turning.uiKey, "Sight");
    EXPECT_EQ(turning.uiTime, 60);
    EXPECT_EQ(Step::convertStringToData(whole + ",-1,5,5,0,20]").shakeTime, 0) << "it shakes without a way to";
    // Nothing at all, 3 fields, 12 fields and a word in place of a number must throw rather than
    // give a half-filled step.
    for (const char* text : {"", "1,2,3", "0,0,0,0,0,0,0,0,0,0,1,0", "0,0,far,0,0,0,0,0,0,0"})
        EXPECT_THROW(Step::convertStringToData(text), std::invalid_argument) << text;
}

TEST(LiveCamera, GoesHalfACircleOrAroundTheCharacter) {
    Step step;
    step.startPosition = {0, 0, 2};
    step.targetPosition = {0, 0, -2};
    // Both ends lie 2 from the origin on opposite sides. A straight way would have length 0 at
    // share 0.5, while an arc keeps 2.
    for (const float share : {0.f, 0.25f, 0.5f, 1.f})
        EXPECT_NEAR(LiveCameraCtrl::calcMove(step, share).length(), 2, 1e-4);
    expectNear(LiveCameraCtrl::calcMove(step, 1), step.targetPosition);
    step.startPosition = {0, 3, 0}; // straight down there is a way, too
    step.targetPosition = {0, -3, 0};
    expectNear(LiveCameraCtrl::calcMove(step, 1), step.targetPosition);

    step.moveMode = Step::MoveMode::Turnning;
    step.turnningAngle = 90;
    step.turnningRadius = 5;
    step.startPosition = {};
    // A turn of 90 degrees leads from +z to +x, while the distance grows from 4 to the radius of
    // 5.
    expectNear(LiveCameraCtrl::calcMove(step, 0), {0, 0, 4});
    expectNear(LiveCameraCtrl::calcMove(step, 1), {5, 0, 0});
}

TEST(FollowupCamera, ShakesAsTheLastOneThatRuns) {
    engine::World world;
    auto* move = engine::Object::create("move")->add<FollowupCamera>();
    FollowupCamera::ShakeData shake{.beginTime = 1, .shakeTime = 2, .shakePower = {1, 0, 0}, .cycleSpeed = {2, 0, 0}};
    move->shakeList = {shake};
    expectNear(move->shakeAt(1), {});
    // At 0.25 s of 2 the wave is at its peak of 1, and the fade leaves 1 - 0.25 / 2 = 0.875.
    EXPECT_NEAR(move->shakeAt(1.25f).x, 0.875f, 1e-4) << "a quarter of its cycle, and an eighth of its time";
    expectNear(move->shakeAt(3), {});
    shake.shakePower = {0, 1, 0};
    shake.cycleSpeed = {0, 2, 0};
    move->shakeList.push_back(shake);
    // Shakes are not added up: both run at this time, but the later entry wins, and it has no x.
    EXPECT_EQ(move->shakeAt(1.25f).x, 0);
}
