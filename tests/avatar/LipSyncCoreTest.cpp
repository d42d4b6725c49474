/*
 * Feeds LipSyncCore blocks made of two sine tones and checks the two formants it finds and the
 * mouth rate it derives from them and the volume.
 */
#include "avatar/LipSyncCore.h"
#include <cmath>
#include <gtest/gtest.h>

using Common::Avatar::LipSyncCore;

TEST(LipSyncCore, hearsVowels) {
    const auto sound = [](float first, float second, float volume) {
        std::vector<float> samples(376);
        for (size_t i = 0; i < samples.size(); ++i) { // 46 Hz from one place in the spectrum to the next
            // 696 Hz makes 696 / 46, about 15.1 turns in the 376 samples, so its peak lies near
            // index 15.
            const float time = float(i) * 2 * float(M_PI) / (46 * 376);
            samples[i] = volume * (std::sin(first * time) + std::sin(second * time));
        }
        return samples;
    };
    LipSyncCore core;
    std::vector<float> block = sound(696, 3660, 0.5f);
    const auto [first, second] = core.GetFormantIndices(block);
    EXPECT_NEAR(float(first) * 46, 696, 46);
    EXPECT_NEAR(float(second) * 46, 3660, 46);

    EXPECT_NEAR(core.getMouthRate(sound(696, 3660, 0.5f)), 0.7f, 0.01f);
    EXPECT_NEAR(core.getMouthRate(sound(550, 2053, 0.5f)), 0.5f, 0.01f);
    // Two sines of height 0.1 have a mean square of 2 * 0.1² / 2 = 0.01, which scales the rate
    // down to about 0.18.
    EXPECT_NEAR(core.getMouthRate(sound(550, 2053, 0.1f)), 0.5f * 0.01f / 0.02736409f, 0.01f); // spoken softly
    EXPECT_EQ(core.getMouthRate(sound(550, 2053, 0.001f)), 0);
    EXPECT_EQ(core.getMouthRate({}), 0);
}
