/*
 * Checks blending, stepping and the text form of gradients, whose colour and alpha keys are
 * separate lists.
 */
#include "engine/Gradient.h"
#include <gtest/gtest.h>

using namespace engine;

TEST(Gradient, blendsOrSteps) {
    const Colour red{1, 0, 0, 1}, blue{0, 0, 1, 1};
    // Given out of order: evaluate must still find red at 0.25 before blue at 0.75.
    Gradient gradient({{blue, 0.75f}, {red, 0.25f}}, {{0, 0}, {1, 1}});
    EXPECT_EQ(gradient.evaluate(-1), red.withAlpha(0));
    EXPECT_EQ(gradient.evaluate(0.5f), (Colour{0.5f, 0, 0.5f, 0.5f}));
    EXPECT_EQ(gradient.evaluate(9), blue);
    gradient.mode = Gradient::Mode::Fixed;
    EXPECT_EQ(gradient.evaluate(0.25f), red);
    // Past a key, Fixed already shows the next one's colour.
    EXPECT_EQ(gradient.evaluate(0.3f), blue);
    EXPECT_EQ(Gradient().evaluate(0.5f), Colour::white());
}

TEST(Gradient, readsAndWritesItsText) {
    const auto gradient = Gradient::fromText("1,2,1,0,#f80,1,00FF00,0.5,0.25");
    ASSERT_TRUE(gradient);
    EXPECT_EQ(gradient->toText(), "1,2,1,0,FF8800,1,00FF00,0.5,0.25");
    for (const char* broken : {"", "0,1", "0,1,0", "0,-1,0", "0,2,1,0,fff,1,fff", "0,2000000000,2000000000,1"})
        EXPECT_FALSE(Gradient::fromText(broken)) << broken;
}
