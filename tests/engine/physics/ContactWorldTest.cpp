/*
 * Checks contact finding on two levels. The free functions touch and cast are tried on shapes
 * whose results can be worked out by hand, and ContactWorld is asked the same through its entries.
 * An entry carries a shape, a layer and a body; once two layers are told to meet, pass() gives the
 * touching pairs of different bodies and whether a pair has just begun. A pass remembers the one
 * before it, so the number of passes a test makes is part of what it checks.
 */
#include "engine/physics/ContactWorld.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <random>
#include <set>

using namespace engine;

namespace {

ContactShape box(Vector3 centre, Vector3 size, Vector3 angles = {}) {
    return ContactShape::box(centre, Quaternion::euler(angles), size);
}

}

TEST(ContactWorld, tellsWhereShapesTouch) {
    const ContactShape ball = ContactShape::sphere({0, 0, 0}, 1);
    const ContactShape upright = ContactShape::capsule({0, -2, 0}, {0, 2, 0}, 0.5f);
    // The depth by which two surfaces overlap; the negative one leaves a gap of the same size, so
    // a case must flip from touching to apart within 0.002.
    const float touching = 0.001f, apart = -0.001f;
    struct Case {
        const char* what;
        ContactShape a, b;
        Vector3 normal;
    };
    for (const float depth : {touching, apart}) {
        // Each second shape is placed from the sum of the extents. The balls have radii 1 and 2,
        // so centres 3 - depth apart overlap by depth. A cube of size 2 turned by 45 degrees
        // reaches sqrt(2) from its centre, hence 0.5 + sqrt(2) against the capsule and 2 * sqrt(2)
        // edge on edge. Normals point from a to b, which is why swapping ball and box flips the
        // sign.
        const Case cases[] = {
            {"balls", ball, ContactShape::sphere({0, 3 - depth, 0}, 2), {0, 1, 0}},
            {"capsules across", upright, ContactShape::capsule({1 - depth, 1, -3}, {1 - depth, 1, 3}, 0.5f), {1, 0, 0}},
            {"capsules in line", upright, ContactShape::capsule({0, 3 - depth, 0}, {0, 9, 0}, 0.5f), {0, 1, 0}},
            {"capsules side by side",
             upright,
             ContactShape::capsule({0, 1, 1 - depth}, {0, 5, 1 - depth}, 0.5f),
             {0, 0, 1}},
            {"ball and box", ball, box({-2 + depth, 0, 0}, {2, 2, 2}), {-1, 0, 0}},
            {"box and ball", box({-2 + depth, 0, 0}, {2, 2, 2}), ball, {1, 0, 0}},
            {"capsule and turned box",
             upright,
             box({0, 0, 0.5f + std::sqrt(2.f) - depth}, {2, 2, 2}, {0, 45, 0}),
             {0, 0, 1}},
            {"boxes", box({}, {2, 2, 2}), box({0, -2 + depth, 0.3f}, {2, 2, 2}), {0, -1, 0}},
            {"boxes edge on edge",
             box({}, {2, 2, 2}, {0, 0, 45}),
             box({0, 2 * std::sqrt(2.f) - depth, 0}, {2, 2, 2}, {45, 0, 0}),
             {0, 1, 0}},
        };
        for (const Case& c : cases) {
            ContactPoint point;
            EXPECT_EQ(touch(c.a, c.b, &point), depth > 0) << c.what;
            if (depth < 0) continue;
            EXPECT_LT(distance(point.normal, c.normal), 0.01f) << c.what;
            // The overlap is only 0.001, so one point can lie within 0.01 of both surfaces.
            EXPECT_NEAR(c.a.distance(point.position), 0, 0.01f) << c.what;
            EXPECT_NEAR(c.b.distance(point.position), 0, 0.01f) << c.what;
        }
    }
}

TEST(ContactWorld, findsThePairsThatAPlainLoopFinds) {
    // A fixed seed, so that a failure comes back on the next run.
    std::mt19937 random(5);
    const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
    ContactWorld world;
    world.setMeeting(0, 0, true);
    world.setMeeting(1, 0, true);
    world.setMeeting(1, 2, true);
    std::vector<int> all;
    for (int round = 0; round < 5; ++round) {
        for (int i = 0; i < 150; ++i) {
            const Vector3 at{between(-15, 15), between(-2, 2), between(-15, 15)};
            const Vector3 end = at + Vector3{between(-3, 3), between(-3, 3), between(-3, 3)};
            ContactWorld::Entry entry;
            // Every third shape is a box, the others are capsules. For i = 50 and 100 the radius
            // may reach 40, more than the 30 units over which shapes are strewn, so huge shapes
            // are mixed with small ones.
            entry.shape =
                i % 3 ? ContactShape::capsule(at, end, between(0.1f, i % 50 ? 2 : 40)) : box(at, end - at, end * 50);
            entry.layer = i % 4;
            // Neighbours share a body, as 12 and 13 share body 6, and multiples of five get body
            // 0. This gives many overlaps that must not be reported.
            entry.body = i % 5 ? i / 2 : 0;
            all.push_back(world.add(entry));
        }
        // Removing in random order leaves holes among the entries that the next round adds to. 90
        // more stay in each round, 450 after the last.
        std::shuffle(all.begin(), all.end(), random);
        for (int i = 0; i < 60; ++i) {
            world.remove(all.back());
            all.pop_back();
        }
        std::set<std::pair<int, int>> expected, found;
        // The reference result: it tests each pair of handles directly, with a < b so that none is
        // counted twice.
        for (const int a : all)
            for (const int b : all)
                if (a < b && world.doMeet(world[a].layer, world[b].layer) && world[a].body != world[b].body &&
                    touch(world[a].shape, world[b].shape))
                    expected.insert({a, b});
        uint32_t last = 0;
        for (const auto& pair : world.pass()) {
            // A pair may name its handles in either order, so they are sorted before the
            // comparison; a failed insert means that the pair was reported twice.
            EXPECT_TRUE(found.insert(std::minmax(pair.a, pair.b)).second);
            // Pairs must come sorted by orderA, with the lower order first within a pair.
            EXPECT_GE(pair.orderA, last);
            EXPECT_LT(pair.orderA, pair.orderB);
            last = pair.orderA;
        }
        // Without enough pairs, the comparison below could succeed on next to nothing.
        EXPECT_GT(expected.size(), 20u);
        EXPECT_EQ(found, expected);
    }
}

TEST(ContactWorld, beginsOnceForEachEntry) {
    ContactWorld world;
    world.setMeeting(3, 0, true);
    const ContactShape ball = ContactShape::sphere({}, 1);
    const int target = world.add({.shape = ball, .layer = 0, .body = 1});
    int bullet = world.add({.shape = ball, .layer = 3});
    // Each call makes a pass, so it also moves the world on: asking twice turns "begin" into
    // "stay".
    const auto state = [&]() -> std::string {
        const auto& pairs = world.pass();
        return pairs.empty() ? "none" : pairs[0].begins ? "begin" : "stay";
    };
    EXPECT_EQ(state(), "begin");
    EXPECT_EQ(state(), "stay");
    // No pass sees the bullet gone. The new entry must still begin its contact anew, though the
    // same shapes overlapped in the pass before.
    world.remove(bullet);
    bullet = world.add({.shape = ball, .layer = 3}); // off and on again, inside its target
    EXPECT_EQ(state(), "begin");
    world[bullet].shape = ContactShape::sphere({5, 0, 0}, 1);
    EXPECT_EQ(state(), "none");
    world[bullet].shape = ball;
    EXPECT_EQ(state(), "begin");
    // Comparisons with NaN are false, which can upset sorting and overlap tests; such a shape must
    // simply touch nothing, and recover once it is valid again.
    world[bullet].shape = ContactShape::sphere({NAN, INFINITY, 0}, 1);
    EXPECT_EQ(state(), "none");
    world[bullet].shape = ball;
    // Equal bodies don't meet, and that holds for two zeros as well.
    world[target].body = 0; // neither has a body
    EXPECT_EQ(state(), "none");
}

TEST(ContactWorld, findsWhatLiesOnARay) {
    // Scaled by 2, the triangle's right edge runs from (0, 2) to (2, -2) and crosses y = 0 at x =
    // 1, just where the mesh rays pass. Unscaled it would be missed.
    auto plate = std::make_shared<std::vector<Vector3>>(std::vector<Vector3>{{-1, -1, 0}, {0, 1, 0}, {1, -1, 0}});
    // A distance of -1 stands for a miss; a radius above 0 sweeps a ball along the ray.
    struct Case {
        const char* what;
        ContactShape shape;
        Vector3 from, direction;
        float radius, distance;
    };
    // Swept into the ball: the radii add up to 2.5 and the centre lies 2.4 aside, so contact comes
    // sqrt(6.25 - 5.76) = 0.7 before z = 9, at 8.3. The first case has a direction of length 3 and
    // still expects 7, so distances don't scale with it. A ray from inside misses, while a swept
    // ball that starts inside hits at 0. Meshes are hit from one side, and mirroring must not swap
    // that side.
    for (const Case& c : {
             Case{"ball", ContactShape::sphere({0, 0, 9}, 2), {}, {0, 0, 3}, 0, 7},
             {"past the ball", ContactShape::sphere({2.01f, 0, 9}, 2), {}, {0, 0, 1}, 0, -1},
             {"swept into the ball", ContactShape::sphere({2.4f, 0, 9}, 2), {}, {0, 0, 1}, 0.5f, 8.3f},
             {"behind", ContactShape::sphere({0, 0, -9}, 2), {}, {0, 0, 1}, 0, -1},
             {"too far", ContactShape::sphere({0, 0, 103}, 2), {}, {0, 0, 1}, 0, -1},
             {"from inside", ContactShape::sphere({0, 0, 1}, 2), {}, {0, 0, 1}, 0, -1},
             {"swept from inside", ContactShape::sphere({0, 0, 1}, 2), {}, {0, 0, 1}, 0.1f, 0},
             {"capsule from aside", ContactShape::capsule({-5, 3, 0}, {5, 3, 0}, 1), {4, 0, 0}, {0, 1, 0}, 0, 2},
             {"turned box", box({0, 0, 5}, {2, 2, 2}, {0, 45, 0}), {}, {0, 0, 1}, 0, 5 - std::sqrt(2.f)},
             {"swept past a box's edge", box({2, 2, 5}, {2, 2, 2}), {}, {0, 0, 1}, 1.4f, -1},
             {"mesh", ContactShape::mesh(plate, Matrix4::placed({0, 0, 8}, {}, {2, 2, 2})), {1, 0, 0}, {0, 0, 1}, 0, 8},
             {"mirrored mesh",
              ContactShape::mesh(plate, Matrix4::placed({0, 0, 8}, {}, {-2, 2, 2})),
              {1, 0, 0},
              {0, 0, 1},
              0,
              8},
             {"mesh from behind",
              ContactShape::mesh(plate, Matrix4::placed({0, 0, 8}, {}, {2, 2, 2})),
              {1, 0, 9},
              {0, 0, -1},
              0,
              -1},
             {"no direction", ContactShape::sphere({0, 0, 9}, 2), {}, {}, 0, -1},
         }) {
        EXPECT_NEAR(cast(c.shape, c.from, c.direction, 100, c.radius), c.distance, 0.002f) << c.what;
        ContactWorld world;
        const int handle = world.add({.shape = c.shape, .layer = 4});
        std::vector<ContactWorld::Hit> hits;
        world.cast(c.from, c.direction, 100, ~0u, hits, c.radius);
        // 0 is a hit too: the ball overlaps the shape where it starts.
        ASSERT_EQ(hits.size(), c.distance < 0 ? 0u : 1u) << c.what;
        if (!hits.empty()) EXPECT_EQ(hits[0].handle, handle);
        if (!hits.empty() && c.distance > 0 && !c.shape.triangles)
            EXPECT_NEAR(c.shape.distance(hits[0].point), 0, 0.002f) << c.what;
        // The mask has one bit for each layer. Without bit 4 the entry is passed over, and the hit
        // left in the vector by the call before must be gone.
        world.cast(c.from, c.direction, 100, ~(1u << 4), hits, c.radius);
        EXPECT_TRUE(hits.empty());
    }
    // An unlimited reach must work as well; the tolerance is wider because floats near 5000 are
    // about 0.0005 apart.
    EXPECT_NEAR(cast(ContactShape::sphere({0, 0, 5000}, 1), {}, {0, 0, 1}, INFINITY), 4999, 0.02f);
}
