/*
 * Checks turns, matrices and vectors against known results and against their own way back: a
 * thousand seeded random turns go to angles and matrices and return. near compares two vectors by
 * their distance and allows a little, since each step rounds.
 */
#include "engine/Math.h"
#include <cmath>
#include <gtest/gtest.h>
#include <random>

using namespace engine;

namespace {

void near(Vector3 got, Vector3 expected, const char* what, float by = 0.001f) {
    EXPECT_LT(distance(got, expected), by) << what << ": " << got.x << " " << got.y << " " << got.z;
}

}

TEST(Math, TurnsAsPeopleSayIt) {
    near(Quaternion::euler(90, 0, 0) * Vector3::forward(), {0, -1, 0}, "pitch looks down");
    near(Quaternion::euler(0, 90, 0) * Vector3::forward(), {1, 0, 0}, "yaw turns right");
    near(Quaternion::euler(0, 0, 90) * Vector3::right(), {0, 1, 0}, "roll");
    near(Quaternion::euler(90, 90, 0) * Vector3::right(), {0, 0, -1}, "pitch first, then yaw");
    // A quaternion of length 0 must act as no turn.
    near(Quaternion{0, 0, 0, 0} * Vector3(1, 2, 3), {1, 2, 3}, "an all-zero one");
    near(Quaternion::look({0, 0, -1}).euler(), {0, 180, 0}, "look back");
    near(Quaternion::look({}).euler(), {}, "look nowhere");
    // Opposite directions have a cross product of zero, which gives no axis to turn about; here
    // and in the next check one must be found anyway.
    near(Quaternion::fromTo({0, 0, 1}, {0, 0, -1}).euler(), {0, 180, 0}, "straight back");
    near(Quaternion::fromTo({0, 1, 0}, {0, -1, 0}) * Vector3::up(), {0, -1, 0}, "head over heels");
    near(turnTowards({}, Quaternion::euler(0, 90, 0), 30).euler(), {0, 30, 0}, "by 30 of 90");
    // 270 degrees one way are 90 the other, and the shorter counts.
    EXPECT_NEAR(angle(Quaternion(), Quaternion::euler(0, 270, 0)), 90, 0.01);
}

TEST(Math, LooksAlongAnyWayAndStaysUpright) {
    std::mt19937 random(2);
    std::uniform_real_distribution<float> any(-1, 1);
    for (int i = 0; i < 1000; ++i) {
        const float steep = i % 2 ? 1.f : 1e-4f; // every other one almost straight up or down
        const Vector3 way(any(random) * steep, any(random), any(random) * steep);
        const Quaternion turned = Quaternion::look(way * 7);
        near(turned * Vector3::forward(), way.normalized(), "along");
        // No height in the right axis means no roll.
        ASSERT_NEAR((turned * Vector3::right()).y, 0, 0.0001);
        ASSERT_GE((turned * Vector3::up()).y, -0.0001);
    }
    near(Quaternion::look({0, -1, 0}).euler(), {90, 0, 0}, "straight down");
}

TEST(Math, AnglesReadBack) {
    std::mt19937 random(1);
    std::uniform_real_distribution<float> any(-180, 180);
    for (int i = 0; i < 1000; ++i) {
        Quaternion q = Quaternion::euler(any(random), any(random), any(random)), back = Quaternion::euler(q.euler());
        // q and -q are the same turn, so a dot product of -1 is as good as 1.
        ASSERT_NEAR(std::fabs(dot(q, back)), 1, 0.0001);
        Vector3 angles = q.euler();
        for (int k = 0; k < 3; ++k) ASSERT_TRUE(angles[k] >= 0 && angles[k] < 360.001f);
        Matrix4 m = Matrix4::placed({1, 2, 3}, q, {2, 3, 4});
        near(m.inverse().point(m.point({5, -6, 7})), {5, -6, 7}, "there and back", 0.01f);
        ASSERT_NEAR(std::fabs(dot(m.rotation(), q)), 1, 0.0001);
        near(m.scale(), {2, 3, 4}, "scale");
    }
    // At a pitch of 90, yaw and roll turn about the same axis; the whole turn must come back as
    // yaw.
    near(Quaternion::euler(90, 30, 0).euler(), {90, 30, 0}, "straight down", 0.1f);
}

TEST(Math, AFlattenedAxisComesBackAsZero) {
    // A zero scale can't be undone: with (2, 2, 0) the point (5, 6, 7) comes back as (5, 6, 0).
    for (Vector3 scale : {Vector3(2, 2, 0), Vector3(0, 2, 2), Vector3(0, 0, 2), Vector3(0, 0, 0)}) {
        Matrix4 m = Matrix4::placed({1, 2, 3}, Quaternion::euler(10, 20, 30), scale);
        Vector3 back = m.inverse().point(m.point({5, 6, 7}));
        near(back, {scale.x ? 5.f : 0, scale.y ? 6.f : 0, scale.z ? 7.f : 0}, "flat");
    }
}

TEST(Math, ProjectsAndBack) {
    // Depth runs from -1 at the near plane to 1 at the far one.
    Matrix4 m = Matrix4::perspective(60, 0.5f, 1, 100);
    near(m.projected({0, 0, 1}), {0, 0, -1}, "near");
    near(m.projected({0, 0, 100}), {0, 0, 1}, "far");
    near(m.inverse().projected(m.projected({3, 4, 5})), {3, 4, 5}, "back");
    near(Matrix4::orthographic(0, 720, 0, 1280, -1, 1).point({720, 0, 1}), {1, -1, 1}, "corner");
}

TEST(Math, ZeroHasNoDirection) {
    // The shorter vector counts as zero, the ten times longer one still has a direction.
    EXPECT_EQ(Vector3(0, 0, 0.00001f).normalized().lengthSquared(), 0);
    EXPECT_EQ(Vector3(0, 0, 0.0001f).normalized().z, 1);
    EXPECT_EQ(angle(Vector2(), Vector2{0, 1}), 90);
    EXPECT_TRUE(Vector3(1, 0, 0) == Vector3(1.000001f, 0, 0));
    EXPECT_EQ(moveTowards(0, 10, 3), 3);
    // The factor 2 is clamped to 1.
    EXPECT_EQ(lerp(Vector3(), Vector3(1, 1, 1), 2).x, 1);
}
