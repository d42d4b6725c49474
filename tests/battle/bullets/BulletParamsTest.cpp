/*
 * Checks how a bullet's parameters are put together from three tables: its own row, the row of its
 * flight and a set of effects chosen by attribute. The fixture fills the tables before each test,
 * and the tests read them by id and attribute code.
 */
#include "battle/bullets/BulletParams.h"
#include "tests/battle/Field.h"

namespace {

struct BulletKinds : Field {
    BulletKinds() {
        // One row uses many columns with odd values, the other nearly none and a flight that
        // doesn't exist.
        setTable("playerBulletParameter", R"({
            "p_gun": {"overrideEffectSet": "p_set_{0}", "effectId": "plain", "hitEffectId": "spark", "hitDelete": 11,
                "hitCountMax": 2.9, "effectScale": [2.0], "attribute1st": 2, "attribute2nd": 4, "badStatusWreak": "burn",
                "ballisticsId": "p_lands"},
            "p_blade": {"hitDelete": 10, "ballisticsId": "p_nowhere"}})");
        setTable("playerBallisticsParameter", R"({"p_lands": {"typeId": 4.9, "speed": 3.0}})");
        setTable("playerBulletEffectSet", R"({"p_set_03007": {"effectId": "fiery"}})");
    }
};

TEST_F(BulletKinds, LookAsTheirAttributeSays) {
    const auto plain = BulletParams::getBulletParams("p_gun", 0);
    EXPECT_EQ(plain->effectId, "plain");
    EXPECT_EQ(plain->attribute1st, 2);
    // The code is 3 * 1000 + 7 = 3007, which fills {0} with five digits and so finds p_set_03007.
    // Its two parts also replace the row's own attributes 2 and 4.
    const auto fiery = BulletParams::getBulletParams("p_gun", BulletParams::convAttribute(3, 7));
    EXPECT_EQ(fiery->effectId, "fiery");
    EXPECT_EQ(fiery->hitEffectId, "spark"); // the set says nothing about it
    EXPECT_EQ(fiery->badStatusWreak, "burn");
    EXPECT_EQ(fiery->attribute1st, 3);
    EXPECT_EQ(fiery->attribute2nd, 7);
    EXPECT_EQ(BulletParams::getBulletParams("p_nobody", 0), nullptr);
}

TEST_F(BulletKinds, ReadWhatOneCellHoldsTogether) {
    const auto gun = BulletParams::getBulletParams("p_gun", 0), blade = BulletParams::getBulletParams("p_blade", 0);
    // Two digits, two switches: the tens set hitCountExclusion, the ones hitDelete. So 11 sets
    // both and 10 only the first.
    EXPECT_TRUE(gun->hitDelete && gun->hitCountExclusion);
    EXPECT_TRUE(!blade->hitDelete && blade->hitCountExclusion);
    // Fractions are cut off, not rounded: 2.9 gives 2.
    EXPECT_EQ(gun->hitCountMax, 2);
    // A list that is too short fills x first and leaves the rest at 0.
    EXPECT_EQ(gun->effectScale, engine::Vector3(2, 0, 0));
    EXPECT_EQ(gun->typeId, BulletType::GhostTarget);
    EXPECT_EQ(blade->speedMax, 999); // without a row of its flight
    struct Case {
        int first, second, code;
    };
    // A second attribute of 4 is written as 255, giving 3255. A value out of range on either side
    // makes the whole code 0.
    for (const Case& c : {Case{3, 4, 3255}, {3, 7, 3007}, {-1, 7, 0}, {99, 7, 0}, {3, 256, 0}})
        EXPECT_EQ(BulletParams::convAttribute(c.first, c.second), c.code);
}

}
