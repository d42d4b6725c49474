/*
 * Shakes a head with a strand of hair and watches the simulated bones in each frame, at three
 * frame rates. The bones form a chain of transforms with a node on each; the body on the root
 * gathers nodes and collision spheres in setup(), so the whole figure has to stand before that
 * call. World frames then move the bones, and the tests check their distances, the way round the
 * neck and the return to rest.
 */
#include "gfx/bodies/PhysBone.h"
#include "app/Configs.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "tests/FieldOf.h"
#include <cmath>
#include <gtest/gtest.h>

using engine::Object;
using engine::Vector3;

namespace {

// A head with one strand of hair that hangs down its back, before a neck.
struct Head {
    static constexpr int Bones = 6;
    static constexpr float Length = 0.1f;
    Object* root = Object::create("character");
    Object* head = Object::create("head", root->transform());
    Object* neck = Object::create("neck", root->transform());
    std::vector<Object*> hair;
    PhysBone::Body* body = root->add<PhysBone::Body>();

    Head() {
        // The strand hangs 0.15 behind the axis of the neck, just outside this sphere of 0.12, so
        // a swing forward drives it against the neck.
        neck->transform()->setLocalPosition({0, -0.25f, 0});
        fieldOf<float>(*neck->add<PhysBone::Collision>(), "r_") = 0.12f;
        Object* above = head;
        for (int i = 0; i < Bones; i++) {
            Object* bone = Object::create("hair" + std::to_string(i), above->transform());
            // The first bone is set off behind the head; the others hang one length below the bone
            // before.
            bone->transform()->setLocalPosition(i ? Vector3{0, -Length, 0} : Vector3{0, 0, -0.15f});
            bone->add<PhysBone::Node>()->vHL = 0.05f;
            hair.push_back(above = bone);
        }
        // After the loop this is the last bone. A sphere at the tip is what makes the bones above
        // it swing, as the second test shows from the other side.
        fieldOf<float>(*above->add<PhysBone::Collision>(), "r_") = 0.01f;
        body->setup();
    }
    Vector3 tip() const { return hair.back()->transform()->position(); }
};

}

TEST(PhysBone, HairOfAShakenHeadKeepsItsLengthStaysOutOfTheNeckAndComesToRest) {
    for (int rate : {20, 60, 144}) {
        SCOPED_TRACE(rate);
        engine::World world;
        // The frame rate is a global setting, so it is kept here and put back after the round.
        const float before = Configs::RawTargetFrameRate();
        Configs::setTargetFrameRate(float(rate));
        Head head;
        const Vector3 rest = head.tip();
        float farthest = 0;
        for (int frame = 0; frame < 5 * rate; frame++) {
            const float time = float(frame) / float(rate);
            // Two seconds of shaking by up to 40 degrees, then three with the head held straight
            // for the hair to settle. Counting in seconds gives the same motion at 20 and at 144
            // frames.
            const float angle = time < 2 ? 40 * std::sin(time * 12) : 0;
            head.head->transform()->setLocalAngles({angle, angle, 0});
            world.frame();
            // Starts at 1 because the first bone has no hair bone above it to measure from.
            for (size_t i = 1; i < head.hair.size(); i++) {
                const Vector3 at = head.hair[i]->transform()->position();
                ASSERT_NEAR(distance(at, head.hair[i - 1]->transform()->position()), Head::Length, 0.001f);
                // The neck has a radius of 0.12, so a bone may sink in by a hundredth at most.
                ASSERT_GT(distance(at, head.neck->transform()->position()), 0.11f);
            }
            farthest = std::max(farthest, distance(head.tip(), rest));
        }
        EXPECT_GT(farthest, 0.1f);
        EXPECT_LT(distance(head.tip(), rest), 0.05f);
        const Vector3 now = head.tip();
        world.frame();
        // Being near its place isn't enough: the tip must also have stopped, not just be passing
        // through.
        EXPECT_LT(distance(head.tip(), now), 0.0005f);
        Configs::setTargetFrameRate(before);
    }
}

TEST(PhysBone, OnlyBonesOnTheWayToASphereSwing) {
    engine::World world;
    Object* root = Object::create("character");
    auto* body = root->add<PhysBone::Body>();
    Object* loose = Object::create("loose", root->transform());
    loose->add<PhysBone::Node>();
    loose->transform()->setLocalAngles({30, 0, 0});
    body->setup();
    body->setup(); // does nothing
    // This angle differs from the one at setup(), so a bone under the body's control would be
    // drawn away from 60. The node has no sphere at or below it and keeps what it was given.
    loose->transform()->setLocalAngles({60, 0, 0});
    world.frame();
    EXPECT_NEAR(loose->transform()->localAngles().x, 60, 0.01f);
}
