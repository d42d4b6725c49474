#include "battle/sync/HitAllowance.h"
#include <gtest/gtest.h>

// The best gear there is: 22,000 within five seconds, now and then, and 2,000 a second between. Where the line stands
// still for some seconds, all of it comes at once.
TEST(HitAllowance, AllHitsOfAnHonestGuestCount) {
    for (const double late : {0.0, 1.0, 5.0}) {
        HitAllowance host;
        double waits = 0, since = 0;
        for (int tick = 0; tick < 8 * 60; ++tick) { // eight packets a second
            const double now = tick / 8.0;
            waits += tick % (8 * 20) < 8 * 5 ? 22'000 / 40.0 : 2'000 / 8.0;
            if (now - since < late) continue;
            EXPECT_FLOAT_EQ(host.take("guest", float(waits), now), float(waits)) << late << " s late, at " << now;
            waits = 0, since = now;
        }
    }
}

TEST(HitAllowance, NobodyFellsAGiantWithOnePacket) {
    constexpr float life = 44'800;
    HitAllowance host;
    EXPECT_LT(host.take("liar", 1e30f, 10), life);
    EXPECT_EQ(host.take("liar", 1e30f, 10), 0);
    EXPECT_EQ(host.take("liar", -5, 11), 0);
    EXPECT_EQ(host.take("guest", 500, 11), 500) << "others have their own";
}
