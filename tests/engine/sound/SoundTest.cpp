/*
 * Tests the mixer below the sources, along with the clips, cue sheets and archives that feed it.
 * play() returns a voice whose fields the tests change while it sounds, and frame() mixes as much
 * sound as the time it is given; with an open SoundOutput the device does the mixing instead. The
 * mixer is a single shared instance, so volumes, voices and the analyser carry over from test to
 * test unless they are put back.
 */
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundOutput.h"
#include <cmath>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

using namespace engine;

namespace {

// The path is relative to the working directory; a missing file gives empty bytes here and fails
// later.
base::Bytes file(const char* name) {
    std::ifstream in(std::string("tests/engine/data/") + name, std::ios::binary);
    return base::Bytes(std::istreambuf_iterator<char>(in), {});
}

SoundClip tone() { return SoundClip::fromOgg(file("tone.ogg")); } // half a second, one channel

// The level of what is heard in a frame. The voice's bus is the one that can be measured.
struct Measured {
    SoundMixer& mixer = SoundMixer::Instance();
    Measured() { mixer.setAnalyser(true); }
    // One second of frames lets remaining voices run out, so that the next user of the shared
    // mixer starts in silence.
    ~Measured() {
        for (int i = 0; i < 60; ++i) mixer.frame(1 / 60.0); // the last voice fades
        mixer.setAnalyser(false);
    }
    float rms() const {
        const auto levels = mixer.levels(1);
        return levels.empty() ? 0 : levels[0].rms;
    }
};

}

TEST(Sound, endsInTheSameFrameAtEveryFrameRate) {
    for (const int rate : {20, 60, 144}) {
        Measured sound;
        const auto voice = sound.mixer.play(tone(), "voice");
        int frames = 0;
        float loudest = 0;
        // The limit keeps a voice that never ends from hanging the test.
        while (!voice->ended && frames < 1000) {
            sound.mixer.frame(1.0 / rate);
            loudest = std::max(loudest, sound.rms());
            ++frames;
        }
        // Half a second of tone is 10, 30 and 72 frames at the three rates.
        EXPECT_EQ(frames, rate / 2) << rate;
        EXPECT_GT(loudest, 0.02) << rate;
        sound.mixer.frame(0.1);
        sound.mixer.frame(0.1);
        EXPECT_LT(sound.rms(), 1e-4) << rate;
    }
}

// The title speaks before the game's own categories have their volumes.
TEST(Sound, givesAllSpeechOneBus) {
    for (const auto& [category, isSpeech] : {std::pair("boot_voice", true), {"boot", false}}) {
        Measured sound;
        sound.mixer.play(tone(), category);
        // A quarter of a second, so the tone is still in its middle when measured.
        for (int i = 0; i < 15; ++i) sound.mixer.frame(1 / 60.0);
        EXPECT_EQ(sound.rms() > 0.01f, isSpeech) << category;
    }
}

TEST(Sound, fadesOnAfterItsStop) {
    Measured sound;
    const auto voice = sound.mixer.play(tone(), "voice");
    voice->loop = true;
    // One second is two rounds of the tone: played goes on to 1, while place() is back at 0.
    for (int i = 0; i < 60; ++i) sound.mixer.frame(1 / 60.0);
    const float full = sound.rms();
    EXPECT_GT(full, 0.02);
    EXPECT_FALSE(voice->ended);
    EXPECT_NEAR(voice->played, 1, 1e-9);  // counts on
    EXPECT_NEAR(voice->place(), 0, 1e-4); // round again
    voice->stop(0.3);
    // 9 frames are half of the 0.3 second fade; the 12 after them go beyond its end.
    for (int i = 0; i < 9; ++i) sound.mixer.frame(1 / 60.0);
    EXPECT_GT(sound.rms(), full * 0.3);
    EXPECT_LT(sound.rms(), full * 0.8);
    for (int i = 0; i < 12; ++i) sound.mixer.frame(1 / 60.0);
    EXPECT_TRUE(voice->ended);
    EXPECT_EQ(sound.rms(), 0);
}

TEST(Sound, followsItsCategoryAndPauses) {
    Measured sound;
    const auto voice = sound.mixer.play(tone(), "voice");
    voice->loop = true;
    // Ten frames pass before each reading, so that a change has reached the measured level.
    const auto level = [&] {
        for (int i = 0; i < 10; ++i) sound.mixer.frame(1 / 60.0);
        return sound.rms();
    };
    const float full = level();
    sound.mixer.setVolume("voice", 0.5f);
    EXPECT_NEAR(level(), full / 2, full * 0.1);
    sound.mixer.setMute("voice", true);
    EXPECT_LT(level(), 1e-4);
    sound.mixer.setMute("voice", false);
    // Also restores the volume for later tests, as the mixer keeps it by category.
    sound.mixer.setVolume("voice", 1);
    EXPECT_NEAR(level(), full, full * 0.1);
    const double at = voice->played;
    voice->paused = true;
    EXPECT_LT(level(), 1e-4);
    EXPECT_EQ(voice->played, at);
    voice->paused = false;
    EXPECT_GT(level(), full * 0.5);
    voice->stop(0);
}

TEST(Sound, isSilentBeyondItsDistance) {
    Measured sound;
    SoundClip clip = tone();
    clip.near = 1;
    clip.far = 11;
    const auto voice = sound.mixer.play(clip, "voice");
    voice->loop = voice->spatial = true;
    const float at[] = {0, 0, 0}, forward[] = {0, 0, 1}, up[] = {0, 1, 0};
    sound.mixer.setListener(at, forward, up);
    // Moves the playing voice and returns the loudness of the left and right channel after half a
    // second.
    const auto levels = [&](float x, float z) {
        voice->position[0] = x;
        voice->position[2] = z;
        for (int i = 0; i < 30; ++i) sound.mixer.frame(1 / 60.0);
        const auto both = sound.mixer.levels(1);
        return std::pair(both[0].rms, both[1].rms);
    };
    // 3 lies between near and far and is heard; 20 is beyond 11 and must be silent.
    const auto right = levels(3, 0), left = levels(-3, 0), away = levels(0, 20);
    EXPECT_GT(right.second, right.first * 2); // x to the right
    EXPECT_GT(left.first, left.second * 2);
    EXPECT_LT(away.first, 1e-4);
    voice->stop(0);
}

TEST(Sound, keepsCueSheetsAndRefusesDamagedOnes) {
    SoundClip loop = tone();
    loop.loop = true;
    loop.loopStart = 100;
    loop.far = 30;
    const std::vector<Cue> cues{{7, "bgm", loop}, {3, "tap", tone()}};
    const CueSheet::Files apart = CueSheet::write(cues, true), whole = CueSheet::write(cues);
    // So small a catalogue shows that the sounds went into the other file.
    EXPECT_LT(apart.catalogue.size(), 1000u);

    const base::Bytes archive = SoundArchive::write({{"m.acb", apart.catalogue}, {"m.awb", apart.waves}});
    const SoundArchive opened = SoundArchive::read(archive);
    EXPECT_EQ(opened.find("n.acb").data(), nullptr);
    // A sheet in one piece and one split over an archive must read back the same.
    for (const auto& sheet :
         {CueSheet::read(whole.catalogue), CueSheet::read(opened.find("m.acb"), opened.find("m.awb"))}) {
        ASSERT_EQ(sheet->cues().size(), 2u);
        EXPECT_EQ(sheet->cues()[0].name, "bgm"); // in stored order
        EXPECT_EQ(sheet->find("tap")->id, 3u);
        EXPECT_EQ(sheet->find(7u)->clip.loopStart, 100);
        EXPECT_EQ(sheet->find("tap")->clip.bytes().size(), file("tone.ogg").size());
        EXPECT_EQ(sheet->find("none"), nullptr);
    }

    EXPECT_THROW(CueSheet::read({}), std::runtime_error);
    EXPECT_THROW(CueSheet::read(apart.catalogue), std::runtime_error); // without its sounds
    EXPECT_THROW(CueSheet::read(archive), std::runtime_error);
    for (const size_t at : {size_t(0), size_t(9), whole.catalogue.size() / 2, whole.catalogue.size() - 1}) {
        base::Bytes damaged = whole.catalogue;
        // A single flipped bit must be noticed, wherever it is among these places. The resize
        // afterwards cuts off the flipped byte as well, so the second check is about a missing end
        // alone.
        damaged[at] ^= 1;
        EXPECT_THROW(CueSheet::read(damaged), std::runtime_error) << at;
        damaged.resize(at);
        EXPECT_THROW(CueSheet::read(damaged), std::runtime_error) << at;
    }
}

TEST(Sound, decodesAShortSoundOnce) {
    // Reads a clip from a given sample to its end. The tone has one channel, so its length is also
    // the number of samples, and the result shrinks to what was really read.
    const auto all = [](const SoundClip& clip, int64_t from) {
        const auto sound = clip.open();
        std::vector<int16_t> samples(size_t(clip.length));
        sound->seek(from);
        samples.resize(sound->read(samples.data(), samples.size()));
        return samples;
    };
    SoundClip damaged = tone();
    damaged.length *= 2; // as if its end were lost
    auto sheet = CueSheet::read(CueSheet::write({{1, "tap", tone()}, {2, "cut off", damaged}}).catalogue);
    SoundClip copy = sheet->find("tap")->clip;
    EXPECT_EQ(all(sheet->find("tap")->clip, 0), all(tone(), 0));
    // With its bytes replaced, the copy can give the right samples only if it shares those decoded
    // by the first open.
    copy.ogg = base::Value::bytes(base::bytesOf("nothing is read any more"));
    const auto playing = copy.open();
    damaged = sheet->find("cut off")->clip;
    sheet.reset(); // it may go meanwhile
    EXPECT_EQ(all(copy, 1000), all(tone(), 1000));
    EXPECT_TRUE(all(copy, copy.length + 1).empty());
    EXPECT_EQ(playing->length(), tone().length);

    Measured sound;
    // The second round checks that damage is reported again, and not hidden by what was kept from
    // the first.
    for (int i = 0; i < 2; ++i) {
        const auto voice = sound.mixer.play(damaged, "voice");
        // The doubled length is one second, so 90 frames are enough to run past where the data
        // ends.
        for (int frame = 0; frame < 90 && !voice->ended; ++frame) sound.mixer.frame(1 / 60.0);
        EXPECT_EQ(voice->problem, "its sound is damaged");
    }
}

TEST(Sound, loopsWhereItsFileSays) {
    const SoundClip clip = SoundClip::fromOgg(file("loop.ogg"));
    EXPECT_FALSE(tone().loop);
    EXPECT_TRUE(clip.loop);
    EXPECT_EQ(clip.far, 30);
    const auto voice = SoundMixer::Instance().play(clip, "se");
    for (int i = 0; i < 60; ++i) SoundMixer::Instance().frame(1 / 60.0);
    EXPECT_FALSE(voice->ended);
    // One second is 22050 samples. The loop starts at 2000 and is 7000 long: 20050 % 7000 = 6050,
    // so the place is sample 8050, about 0.365 seconds.
    EXPECT_NEAR(voice->place(), (2000 + (22050 - 2000) % 7000) / 22050.0, 1e-4);
    voice->stop(0);
}

TEST(Sound, endsWithAnErrorWhereTheSoundIsCutOff) {
    SoundClip clip = tone();
    // Two seconds are promised and half a second is there; 150 frames are 2.5 seconds.
    clip.length *= 4; // as a catalogue would say whose sound lost its end
    Measured sound;
    const auto voice = sound.mixer.play(clip, "voice");
    for (int i = 0; i < 150 && !voice->ended; ++i) sound.mixer.frame(1 / 60.0);
    EXPECT_NE(voice->problem, "");

    clip.ogg = base::Value::bytes(base::bytesOf("OggS and nothing more"));
    const auto none = sound.mixer.play(clip, "voice");
    // A sound that can't be opened still gives a voice, already ended before any frame and
    // carrying its problem.
    EXPECT_TRUE(none->ended);
    EXPECT_NE(none->problem, "");
}

TEST(Sound, isMixedByTheDeviceWhereThereIsOne) {
    // SDL's dummy driver needs no hardware. It must be chosen before the output opens.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Measured sound;
    {
        // The output lives in an inner block so that it is gone before Measured's destructor,
        // whose frames must mix by themselves to let the voice run out.
        const SoundOutput output;
        ASSERT_TRUE(output.isOpen());
        const auto voice = sound.mixer.play(tone(), "voice");
        voice->loop = true;
        sound.mixer.frame(1 / 60.0); // mixes nothing itself
        // The device mixes in its own time, so this polls for up to ten seconds for the first
        // sound.
        for (int i = 0; i < 2000 && sound.rms() == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_GT(sound.rms(), 0.01);
        voice->stop(0);
    }
    unsetenv("SDL_AUDIODRIVER");
}
