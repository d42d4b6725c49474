#include "engine/sound/SoundBalance.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

using engine::SoundBalance;

// What is heard of others and speech that are so loud, a sixtieth of a second at a time.
static float heard(SoundBalance& balance, float others, float speech, int frames) {
    constexpr size_t Samples = 1600;
    float most = 0;
    for (int frame = 0; frame < frames; ++frame) {
        std::vector<float> mixed(Samples), spoken(Samples);
        for (size_t i = 0; i < Samples; ++i) {
            mixed[i] = others * std::sin(float(i) * 0.2f);
            spoken[i] = speech * std::sin(float(i) * 0.05f);
        }
        balance.mix(mixed, spoken);
        most = 0;
        for (const float sample : mixed) most = std::max(most, std::abs(sample));
    }
    return most;
}

TEST(SoundBalance, stepsBackBehindSpeechAndReturns) {
    SoundBalance balance;
    EXPECT_NEAR(heard(balance, 0.5f, 0, 1), 0.5f * SoundBalance::Room, 0.01);
    EXPECT_NEAR(heard(balance, 0.5f, 0.2f, 20), 0.5f * SoundBalance::Room * SoundBalance::Behind + 0.2f, 0.02);
    EXPECT_LT(heard(balance, 0.5f, 0, 1), 0.4f * SoundBalance::Room); // not at once: there may be another word
    EXPECT_NEAR(heard(balance, 0.5f, 0, 180), 0.5f * SoundBalance::Room, 0.01);
}

TEST(SoundBalance, neverCutsOff) {
    SoundBalance balance;
    heard(balance, 0.1f, 0, 1);
    EXPECT_LE(heard(balance, 4, 0.3f, 1), 1);
    EXPECT_NEAR(heard(balance, 4, 0, 180), SoundBalance::Most, 0.01); // as a whole: its peaks are still peaks
    EXPECT_NEAR(heard(balance, 0.5f, 0, 90), 0.5f * SoundBalance::Room, 0.01);
}
