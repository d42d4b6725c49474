/*
 * Places colliders in a World and checks who is told about touches, in which order, and what rays
 * and sweeps hit. Each Listener appends its calls to one shared string. The fixture's frame() runs
 * the world once and takes that string out, so an expectation covers the calls of a single frame,
 * including their order. Ray tests need no frame, since they ask Contacts or a collider directly.
 */
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string calls;

// Tells which colliders its object or body touches.
struct Listener : Component, TouchListener {
    std::function<void(Collider&)> onTouch;
    void say(const char* what, Collider& other) {
        calls += (calls.empty() ? "" : ", ") + name() + " " + what + " " + other.name();
        // Runs after the line is written, since a test may destroy this very object in it and
        // name() would be gone.
        if (onTouch) onTouch(other);
    }
    void triggerBegins(Collider& other) override { say("meets", other); }
    void triggerStays(Collider& other) override { say("touches", other); }
    void contactBegins(const Contact& c) override {
        EXPECT_EQ(c.own->object()->layer() == Layers::named("Default"), true);
        EXPECT_NEAR(c.normal.length(), 1, 1e-4);
        // The normal leads towards the receiver.
        EXPECT_GT(dot(c.own->transform()->position() - c.other->transform()->position(), c.normal), 0);
        say("hits", *c.other);
    }
    void contactStays(const Contact& c) override { say("presses", *c.other); }
};

struct ColliderTest : testing::Test {
    World world;
    void SetUp() override { calls.clear(); }

    // Without a body the ball is a bare collider. A touch is reported only if at least one of the
    // two sides has a body.
    static SphereCollider* ball(const char* name, const char* layer, Vector3 at, bool body, bool trigger = true) {
        Object* object = Object::create(name);
        object->setLayer(Layers::named(layer));
        object->transform()->setPosition(at);
        object->add<Listener>();
        if (body) object->add<RigidBody>();
        auto* collider = object->add<SphereCollider>();
        collider->isTrigger = trigger;
        return collider;
    }
    std::string frame(double seconds = 1 / 60.0) {
        world.frame(seconds);
        // Returns the calls and empties the string for the next frame.
        return std::exchange(calls, {});
    }
};

}

TEST_F(ColliderTest, callsBothSidesInEveryFrame) {
    ball("unit", "Enemy", {0, 0, 0}, true);
    SphereCollider* bullet = ball("bullet", "PlayerBullet", {0, 0, 5}, false);
    ball("friend", "Player", {0, 0, 0}, true); // another layer
    EXPECT_EQ(frame(), "");
    // The radius is 0.5 each, so two balls touch when their centres are less than 1 apart.
    bullet->transform()->setPosition({0, 0, 0.5f});
    EXPECT_EQ(frame(), "unit meets bullet, bullet meets unit");
    EXPECT_EQ(frame(0), "unit touches bullet, bullet touches unit"); // also without a fixed step
    bullet->setEnabled(false);
    bullet->setEnabled(true);
    EXPECT_EQ(frame(), "unit meets bullet, bullet meets unit"); // pooled: begins anew inside its target
    Time::setTimeScale(0.0001f);
    EXPECT_EQ(frame(), ""); // a paused battle doesn't go on hitting
    Time::setTimeScale(1);
    // The bullet now reaches from 0.6 down to 0.59, while the unit ends at 0.5.
    bullet->setRadius(0.01f);
    bullet->transform()->setPosition({0, 0, 0.6f});
    EXPECT_EQ(frame(), "");
    // A sphere grows by its largest axis: 0.01 * 20 = 0.2, which reaches down to 0.4 and into the
    // unit.
    bullet->transform()->setLocalScale({1, 1, 20});
    EXPECT_EQ(frame(), "unit meets bullet, bullet meets unit");
}

TEST_F(ColliderTest, callsBothThoughTheFirstIsGone) {
    for (const bool destroys : {true, false}) {
        SphereCollider* unit = ball("unit", "Enemy", {}, true);
        SphereCollider* bullet = ball("bullet", "PlayerBullet", {}, false);
        // The unit goes away or is switched off inside its own call, which comes first. The bullet
        // must still get its call for the same pair, and the next frame must be silent.
        unit->get<Listener>()->onTouch = [=](Collider&) {
            if (destroys)
                destroyNow(unit->object());
            else
                unit->setEnabled(false);
        };
        EXPECT_EQ(frame(), "unit meets bullet, bullet meets unit");
        EXPECT_EQ(frame(), "");
        destroyNow(bullet->object());
        // In the other round the unit was destroyed in its call, and the pointer may not be used
        // again. Both rounds share one world, so leftovers would touch the next pair.
        if (!destroys) destroyNow(unit->object());
    }
}

TEST_F(ColliderTest, givesPointsToSolidOnes) {
    ball("a", "Default", {0, 0, 0}, true, false);
    ball("b", "Default", {0.9f, 0, 0}, false, false);
    EXPECT_EQ(frame(), "a hits b, b hits a");
    EXPECT_EQ(frame(), "a presses b, b presses a");
}

TEST_F(ColliderTest, joinsCollidersToTheNearestBody) {
    SphereCollider* part = ball("part", "Enemy", {}, false);
    Object* unit = Object::create("unit");
    unit->add<Listener>();
    part->transform()->setParent(unit->transform());
    ball("bullet", "PlayerBullet", {}, false);
    EXPECT_EQ(frame(), ""); // no side has a body
    unit->add<RigidBody>();
    EXPECT_EQ(part->attachedBody(), unit->get<RigidBody>());
    // The object of the collider is called first, then that of its body. The bullet is called
    // once, with the collider that it touches and not with the body's object.
    EXPECT_EQ(frame(), "part meets bullet, unit meets bullet, bullet meets part");
    part->transform()->setParent(nullptr);
    EXPECT_EQ(part->attachedBody(), nullptr);
    EXPECT_EQ(frame(), "");
}

TEST_F(ColliderTest, scalesWithItsObject) {
    Object* object = Object::create("scaled");
    // Uneven on purpose, with a negative axis: sizes must come out by its absolute value.
    object->transform()->setLocalScale({1, 3, -2});
    object->transform()->setPosition({10, 0, 0});
    const auto reach = [](Collider* collider) { return collider->bounds().extents; };
    auto* sphere = object->add<SphereCollider>();
    sphere->setRadius(1);
    EXPECT_EQ(reach(sphere), Vector3(3, 3, 3)); // by the largest axis
    auto* capsule = object->add<CapsuleCollider>();
    capsule->setRadius(1);
    capsule->setHeight(4);
    // Radius 1 * 2 = 2 across, and half of the height 4 * 3 = 12 along y.
    EXPECT_EQ(reach(capsule), Vector3(2, 6, 2)); // the radius by the larger cross axis, the height by its own
    capsule->setAxis(0);
    // Along x the cross axes are 3 and 2, so the radius is 3. The height 4 * 1 is less than the
    // diameter 6, which gives 3 along x as well.
    EXPECT_EQ(reach(capsule), Vector3(3, 3, 3)); // never less than the diameter
    auto* box = object->add<BoxCollider>();
    box->setSize({2, 2, 2});
    EXPECT_EQ(reach(box), Vector3(1, 3, 2));
    // The box spans 9 to 11, -3 to 3 and -2 to 2, and each coordinate is clamped to it. A point
    // inside comes back unchanged.
    EXPECT_EQ(box->nearestOnBounds({0, 9, 1}), Vector3(9, 3, 1));
    EXPECT_EQ(box->nearestOnBounds({10.5f, 0, 0}), Vector3(10.5f, 0, 0));
}

TEST_F(ColliderTest, isFoundByRaysWhereItIsNow) {
    const LayerMask enemies = Layers::mask({"Enemy", "PlayerGimmic"}); // the second one doesn't exist
    SphereCollider* near = ball("near", "Enemy", {0, 0, 5}, false);
    SphereCollider* far = ball("far", "Enemy", {0, 0, 9}, false);
    ball("other", "Player", {0, 0, 3}, false);
    RayHit hits[4], one;
    EXPECT_EQ(Contacts::cast({}, {0, 0, 1}, 100, enemies, hits), 2);
    // Two are in the way, but the result never exceeds the room in the span.
    EXPECT_EQ(Contacts::cast({}, {0, 0, 1}, 100, enemies, std::span(hits, 1)), 1);
    EXPECT_TRUE(Contacts::nearest({}, {0, 0, 1}, 100, enemies, one));
    EXPECT_EQ(one.collider, near);
    EXPECT_NEAR(one.distance, 4.5f, 1e-3);
    // No frame runs between the move and the next ray, which must still find the ball at its new
    // place.
    near->transform()->setPosition({0, 0, 20});
    EXPECT_TRUE(Contacts::nearest({}, {0, 0, 1}, 100, enemies, one));
    EXPECT_EQ(one.collider, far);
    far->object()->setActive(false);
    // far is inactive, and near at 20 lies beyond the length of 10.
    EXPECT_FALSE(Contacts::nearest({}, {0, 0, 1}, 10, enemies, one));
    EXPECT_TRUE(near->cast({}, {0, 0, 1}, one)); // against this one alone, at any length
    auto* board = Object::create("board")->add<MeshCollider>();
    board->transform()->setPosition({30, 0, 4});
    // Without a mesh there is nothing to hit.
    EXPECT_FALSE(board->cast({30, 0, 0}, {0, 0, 1}, one));
    board->setMesh(Mesh::quad());
    EXPECT_TRUE(board->cast({30.4f, 0, 0}, {0, 0, 1}, one));
    EXPECT_NEAR(one.distance, 4, 1e-4);
    // The sweep passes 0.8 beside the ball near, which now lies at 20. The radii add up to 1, so
    // it hits where a ray would miss.
    EXPECT_EQ(Contacts::sweep({0.8f, 0, 0}, 0.5f, {0, 0, 1}, 100, enemies).size(), 1u);
    // It starts inside the ball, which counts as a hit at distance 0.
    EXPECT_EQ(Contacts::sweep({0, 0, 20}, 0.5f, {0, 0, 1}, 100, enemies)[0].distance, 0);
}

TEST_F(ColliderTest, streamsWhatItTouches) {
    SphereCollider* unit = ball("unit", "Enemy", {}, true);
    int begins = 0, stays = 0;
    unit->onTriggerBegins().subscribe([&](Collider* other) { begins += other->name() == "bullet"; });
    unit->onTriggerStays().subscribe([&](Collider*) { ++stays; });
    ball("bullet", "PlayerBullet", {}, false);
    world.frames(5);
    EXPECT_EQ(begins, 1);
    // The first of the five frames begins the touch, and the other four go on with it.
    EXPECT_EQ(stays, 4);
}
