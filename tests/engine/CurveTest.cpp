/*
 * Evaluates curves before, between, on and after their keys, then edits keys and passes a curve
 * through its text form. The expected numbers come from one straight line and from cubic pieces
 * set by values and tangents.
 */
#include "engine/Curve.h"
#include <cmath>
#include <gtest/gtest.h>

using engine::Curve;

TEST(Curve, wrapsOnBothSides) {
    struct Case {
        Curve::Wrap wrap;
        float time, value;
    };
    // The line from 0 at 1 s to 4 at 3 s.
    for (const Case& c : {
             // One run lasts 2 s and rises 2 per second. Loop carries 3.5 to 1.5, so 1; PingPong
             // mirrors it to 2.5, so 3.
             Case{Curve::Wrap::Default, -1, 0},
             {Curve::Wrap::Once, 99999, 4},
             {Curve::Wrap::ClampForever, 1e30f, 4},
             {Curve::Wrap::Loop, 3.5f, 1},
             {Curve::Wrap::Loop, 0.5f, 3},
             {Curve::Wrap::Loop, 99999.5f, 1},
             {Curve::Wrap::PingPong, 3.5f, 3},
             {Curve::Wrap::PingPong, 0.5f, 1},
             {Curve::Wrap::PingPong, -1.5f, 3},
             {Curve::Wrap::Loop, INFINITY, 4},
             {Curve::Wrap::Loop, NAN, 0},
         }) {
        Curve curve = Curve::linear(1, 0, 3, 4);
        curve.preWrap = curve.postWrap = c.wrap;
        EXPECT_NEAR(curve.evaluate(c.time), c.value, 1e-4) << "time " << c.time << ", wrap " << int(c.wrap);
    }
    EXPECT_EQ(Curve().evaluate(1), 0);
}

TEST(Curve, joinsKeysByTheirTangents) {
    const Curve flat({{0, 0}, {2, 1}});
    // A quarter of the way with flat tangents: 3t² - 2t³ with t = 0.25.
    EXPECT_FLOAT_EQ(flat.evaluate(0.5f), 3 / 16.f - 2 / 64.f);
    const Curve steep({{0, 0, 0, 1}, {2, 0, -1, 0}});
    EXPECT_FLOAT_EQ(steep.evaluate(1), 0.5f);
    // An infinite tangent holds the left value right up to the next key.
    const Curve step({{0, 3, 0, INFINITY}, {1, 5, 0, 0}});
    EXPECT_EQ(step.evaluate(0.99f), 3);
    EXPECT_EQ(step.evaluate(1), 5);
}

TEST(Curve, refusesAKeyAtATakenTime) {
    Curve curve;
    EXPECT_EQ(curve.add(0, 0), 0);
    EXPECT_EQ(curve.add(2, 0), 1);
    EXPECT_EQ(curve.add(2, 1), -1);
    EXPECT_EQ(curve.add(1, 1), 1);
    EXPECT_EQ(curve.evaluate(1), 1);
    EXPECT_EQ(curve.evaluate(2), 0);
    EXPECT_EQ(curve.move(1, {2, 7}), 1); // the time is taken, so it stays at 1 s
    EXPECT_EQ(curve.evaluate(1), 7);
}

TEST(Curve, readsAndWritesItsText) {
    // Both wraps, the number of keys, then four numbers a key; the unreadable x counts as 0.
    const auto curve = Curve::fromText("2,4,2,0,0.5,0,1,1,x,1,0");
    ASSERT_TRUE(curve);
    EXPECT_EQ(curve->postWrap, Curve::Wrap::PingPong);
    EXPECT_EQ((*curve)[1], (Curve::Key{1, 0, 1, 0}));
    EXPECT_EQ(curve->toText(), "2,4,2,0,0.5,0,1,1,0,1,0");
    for (const char* broken : {"", "0,0", "0,0,-1", "0,0,2,0,0,0,0", "0,0,2000000000,1"})
        EXPECT_FALSE(Curve::fromText(broken)) << broken;
}
