/*
 * Measures the recorded voices under content/bundles and checks that they are about equally loud
 * and never reach full scale. Each file is decoded whole and cut into short windows, and the quiet
 * windows are left out before the average is taken. The median of all voices then serves as the
 * measure for each of them.
 */
#include "engine/sound/CueSheet.h"
#include "engine/sound/SoundStream.h"
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

struct Loudness {
    std::string name;
    float whileSpeaking, peak;
};

// Pauses don't count: each twentieth of a second that has at least a hundredth of the loudest one's power does.
Loudness measure(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    const base::Bytes ogg(std::istreambuf_iterator<char>(in), {});
    const engine::SoundClip clip = engine::SoundClip::fromOgg(ogg);
    std::vector<int16_t> samples(size_t(clip.length * clip.channels));
    // The length counts sample frames, each with one value per channel. Cutting to what was really
    // read keeps undecoded zeros out of the average.
    samples.resize(clip.open()->read(samples.data(), size_t(clip.length)) * size_t(clip.channels));
    float peak = 0;
    std::vector<float> powers;
    // At 48000 Hz in stereo this is 4800 values, a twentieth of a second.
    const size_t window = size_t(clip.rate * clip.channels / 20);
    for (size_t from = 0; from < samples.size(); from += window) {
        const size_t to = std::min(from + window, samples.size());
        float sum = 0;
        for (size_t i = from; i < to; i++) {
            const float sample = float(samples[i]) / 32767;
            sum += sample * sample;
            peak = std::max(peak, std::abs(sample));
        }
        powers.push_back(sum / float(to - from));
    }
    // A hundredth of the power is a tenth of the amplitude, or 20 dB less.
    const float least = *std::ranges::max_element(powers) / 100;
    float sum = 0;
    int count = 0;
    for (const float power : powers)
        if (power >= least) sum += power, count++;
    return {file.stem(), std::sqrt(sum / float(count)), peak};
}

}

TEST(Voices, AreAsLoudAsEachOtherAndNeverScream) {
    std::vector<Loudness> voices;
    for (const auto& entry : fs::recursive_directory_iterator("content/bundles"))
        if (const std::string sheet = entry.path().parent_path().filename();
            entry.path().extension() == ".ogg" && (sheet.starts_with("scrv_") || sheet.starts_with("voice_")))
            voices.push_back(measure(entry.path()));
    // Guards against a wrong working folder or a changed naming scheme, where a handful of files
    // would pass unnoticed.
    ASSERT_GT(voices.size(), 500u);
    std::ranges::sort(voices, {}, &Loudness::whileSpeaking);
    const float usual = voices[voices.size() / 2].whileSpeaking;
    for (const Loudness& voice : voices) {
        EXPECT_GT(voice.whileSpeaking, usual / 2) << voice.name;
        EXPECT_LT(voice.whileSpeaking, usual * 2) << voice.name;
        // A sample of 32767 gives exactly 1, so a single one at full scale fails the voice.
        EXPECT_LT(voice.peak, 1) << voice.name;
    }
}
