/*
 * Hangs a tail of spring bones from a head and checks that it lags, keeps its lengths, settles and
 * gives way to a ball. The bones need their parameters and their next joint before the manager's
 * setup(), and world frames do the rest.
 */
#include "gfx/bodies/SimpleSpring.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// A tail of three bones that hangs from a head.
struct Tail {
    // Declared first, so it exists before the objects made by the other members and is destroyed
    // after them.
    World world;
    Object* head = Object::create("Head");
    std::vector<Transform*> joints;
    SimpleSpring::Manager* manager = head->add<SimpleSpring::Manager>();

    Tail() {
        Transform* parent = head->transform();
        for (int i = 0; i < 4; ++i) {
            parent = Object::create("Joint" + std::to_string(i), parent)->transform();
            parent->setLocalPosition({0, i ? -0.15f : 0, 0});
            joints.push_back(parent);
        }
        // Four joints make three bones: a bone needs the joint below it for its direction and
        // length, and the last joint only marks the tip.
        for (int i = 0; i < 3; ++i) {
            auto* bone = joints[size_t(i)]->object()->add<SimpleSpring::Bone>();
            bone->SetParameter({}, manager, nullptr);
            bone->childObj(joints[size_t(i) + 1]);
        }
        manager->setup();
        world.frames(5);
    }
    Vector3 tip() const { return joints[3]->position(); }
};

}

TEST(SimpleSpring, swingsAndComesToRest) {
    Tail tail;
    const Vector3 rest = tail.tip();
    float farthest = 0;
    for (int frame = 0; frame < 120; ++frame) {
        tail.head->transform()->setPosition({std::sin(float(frame) * 0.2f) * 0.3f, 0, 0});
        tail.world.frames(1);
        // Measured from the head, since the head itself travels up to 0.3 and a stiff tail would
        // travel with it.
        farthest = std::max(farthest, std::abs(tail.tip().x - tail.head->transform()->position().x));
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR((tail.joints[i + 1]->position() - tail.joints[i]->position()).length(), 0.15f, 1e-3f);
    }
    EXPECT_GT(farthest, 0.05f);
    tail.head->transform()->setPosition({});
    tail.world.frames(180);
    EXPECT_LT((tail.tip() - rest).length(), 0.01f);
}

TEST(SimpleSpring, staysOutOfABody) {
    Tail tail;
    auto* ball = Object::create("Ball", tail.head->transform());
    // The tip hangs at 3 * 0.15 = 0.45 below the head, so it starts within the ball. The 0.02 to
    // the side gives it a direction to be pushed in.
    ball->transform()->setLocalPosition({0.02f, -0.45f, 0});
    ball->add<SimpleSpring::Collider>()->SetRadius(0.1f);
    // The ball was made after setup(), so the manager has to be told of it.
    tail.manager->settingSpringSub(ball->transform());
    tail.world.frames(120);
    // Slightly less than the radius of 0.1, as the spring still pulls the tip back towards the
    // ball.
    EXPECT_GT((tail.tip() - ball->transform()->position()).length(), 0.08f);
}
