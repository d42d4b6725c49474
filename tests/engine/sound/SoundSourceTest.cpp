/*
 * Plays cues through SoundSource and plain clips through AudioSource, and checks status, time and
 * the loudness that comes out. Cues are found by name or number in sheets registered under a name
 * with Sound, which is shared by all tests here. The world's frames move the sound on by a
 * sixtieth of a second each, so times can be counted in frames. Loudness can be read only while
 * the bus analyser is on.
 */
#include "engine/sound/SoundSource.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundListener.h"
#include "tests/Errors.h"
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace engine;
using Status = SoundSource::Status;

namespace {

// The world is declared before the source so that it exists when the object is created, and
// outlives the member that points into it.
struct SoundSourceTest : testing::Test {
    World world;
    SoundSource* source = Object::create("source")->add<SoundSource>();

    void SetUp() override {
        std::ifstream in("tests/engine/data/tone.ogg", std::ios::binary);
        const base::Bytes ogg(std::istreambuf_iterator<char>(in), {});
        SoundClip tone = SoundClip::fromOgg(ogg), loop = tone;
        loop.loop = true;
        Sound::addSheet("se", CueSheet::write({{1, "tap", tone}, {2, "hum", loop}}).catalogue);
        source->setEnabled(false); // as pools keep them
        source->cueSheet = "se";
        source->category = "voice";
    }
    // The analyser and the sheets belong to Sound, not to the fixture, and would otherwise stay
    // for the next test.
    void TearDown() override {
        Sound::setBusAnalyser(false);
        Sound::removeSheet("se");
    }
    // Loudness of the first channel of bus 1, where the category "voice" is heard; -1 without the
    // analyser.
    static float level() {
        const auto levels = Sound::busLevels(1);
        return levels.empty() ? -1 : levels[0].rms;
    }
};

}

TEST_F(SoundSourceTest, playsWhileItIsDisabled) {
    EXPECT_EQ(source->status(), Status::Stopped);
    EXPECT_TRUE(source->play("tap"));
    EXPECT_EQ(source->status(), Status::Playing);
    Time::setTimeScale(0); // sound ignores it
    // 15 frames at 60 a second are 250 ms, half of the tone. The 15 paused ones don't count, and
    // the last 15 reach its end at 500 ms.
    world.frames(15);
    EXPECT_EQ(source->time(), 250);
    source->pause(true);
    world.frames(15);
    EXPECT_EQ(source->time(), 250);
    EXPECT_EQ(source->status(), Status::Playing); // a paused one, too
    source->pause(false);
    world.frames(15);
    EXPECT_EQ(source->status(), Status::PlayEnd);

    EXPECT_TRUE(source->play(2u));
    world.frames(120);
    EXPECT_EQ(source->time(), 2000); // counts on over its loops
    source->play("tap");
    EXPECT_EQ(source->time(), 0); // replaced
    EXPECT_FALSE(source->play("none"));
    EXPECT_EQ(source->status(), Status::Error);
    source->cueSheet = "nowhere";
    EXPECT_FALSE(source->play("tap"));
}

TEST_F(SoundSourceTest, fadesWhileItReadsStopped) {
    Sound::setBusAnalyser(true);
    // 300 ms are 18 frames: after 9 the fade is halfway, and after 21 it is over. The status says
    // Stopped from the start of the fade.
    source->release = 300;
    source->play("hum");
    world.frames(10);
    const float full = level();
    EXPECT_GT(full, 0.02);
    source->stop();
    EXPECT_EQ(source->status(), Status::Stopped);
    world.frames(9);
    EXPECT_GT(level(), full * 0.2);
    EXPECT_LT(level(), full * 0.9);
    world.frames(12);
    EXPECT_LT(level(), 1e-4);

    // A sheet may go while one of its cues plays.
    source->release = 0;
    source->play("hum");
    Sound::removeSheet("se");
    world.frames(10);
    EXPECT_GT(level(), full * 0.5);
    // The volume also reaches a cue that is already playing.
    source->volume = 0;
    world.frames(10);
    EXPECT_LT(level(), 1e-4);
    destroyNow(source->object());
    Sound::setBusAnalyser(false);
    EXPECT_EQ(level(), -1); // no channels
}

TEST_F(SoundSourceTest, opensArchives) {
    const std::string path = testing::TempDir() + "bgm.cpk";
    // The last argument splits the sheet into a catalogue and its waves, which are then stored as
    // two files of one archive.
    const auto files = CueSheet::write({{1, "tap", Sound::sheet("se")->cues()[0].clip}}, true);
    const base::Bytes archive = SoundArchive::write({{"bgm.acb", files.catalogue}, {"bgm.awb", files.waves}});
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char*>(archive.data()), std::streamsize(archive.size()));

    // One binding to finish, one to be stopped before it can, and one whose file doesn't exist.
    const auto binding = Sound::bind(path), stopped = Sound::bind(path), missing = Sound::bind(path + "x");
    EXPECT_FALSE(binding->isDone());
    stopped->stop();
    // Waits up to about ten seconds, with world frames running in between.
    for (int i = 0; i < 10'000 && !(binding->isDone() && missing->isDone()); ++i) usleep(1000), world.frame();
    EXPECT_TRUE(binding->isDone());
    EXPECT_EQ(binding->error(), "");
    EXPECT_TRUE(missing->isDone());
    EXPECT_NE(missing->error(), "");
    EXPECT_FALSE(stopped->isDone());
    EXPECT_EQ(stopped->sheet("bgm.acb", "bgm.awb"), nullptr);
    Sound::addSheet("music", *binding, "bgm.acb", "bgm.awb");
    source->cueSheet = "music";
    EXPECT_TRUE(source->play("tap"));
    // A name that isn't in the archive and a binding that failed are both errors when a sheet is
    // added.
    EXPECT_THROW(Sound::addSheet("music", *binding, "other.acb", "bgm.awb"), std::runtime_error);
    EXPECT_THROW(Sound::addSheet("music", *missing, "bgm.acb", "bgm.awb"), std::runtime_error);
    Sound::removeSheet("music");
    std::remove(path.c_str());
}

TEST_F(SoundSourceTest, isHeardByTheLastEar) {
    Sound::setBusAnalyser(true);
    SoundClip clip = Sound::sheet("se")->find("hum")->clip;
    clip.near = 1;
    clip.far = 10;
    // Replaces the sheet from SetUp under the same name, now with a range of 10.
    Sound::addSheet("se", CueSheet::write({{1, "far", clip}}).catalogue);
    source->spatial = true;
    source->transform()->setPosition({100, 0, 0});
    source->play("far");
    // This ear is at the origin, 100 away from the source and thus far out of range.
    Object::create("ear")->add<SoundListener>();
    world.frames(20);
    EXPECT_LT(level(), 1e-4);
    SoundListener* second = Object::create("ear")->add<SoundListener>();
    second->transform()->setPosition({100, 0, 0});
    world.frames(20);
    EXPECT_GT(level(), 0.01);
    // With the second ear disabled, hearing goes back to the first.
    second->setEnabled(false);
    world.frames(20);
    EXPECT_LT(level(), 1e-4);
    Object* shot = Object::create("shot");
    // The shot is at the origin, beside the first ear, so following it makes the source audible
    // again.
    source->follows = shot->transform();
    world.frames(20);
    EXPECT_GT(level(), 0.01);
    destroyNow(shot);
    world.frames(20);
    EXPECT_GT(level(), 0.01) << "it ends where the shot was";
}

TEST_F(SoundSourceTest, playsPlainClips) {
    char folder[4096];
    ASSERT_TRUE(getcwd(folder, sizeof folder));
    const std::string address = "file://" + std::string(folder) + "/tests/engine/data/tone.ogg";
    Ref<AudioClip> clip = AudioClip::stream(address), none = AudioClip::stream(address + "x");
    AudioSource* plain = Object::create("plain")->add<AudioSource>();
    plain->setClip(clip);
    // The argument is a delay of 0.25 seconds, 15 frames. Waiting for the load below runs no
    // frames and uses up none of it.
    plain->play(0.25f);
    EXPECT_TRUE(plain->isPlaying()); // while it loads and waits, too
    for (int i = 0; i < 10'000 && clip->isLoading(); ++i) usleep(1000);
    EXPECT_EQ(clip->length(), 0.5f);
    plain->pitch = 2;
    world.frames(15);
    EXPECT_NEAR(plain->position(), 0, 1e-6);
    world.frames(6);
    // Six frames are 0.1 seconds, and at pitch 2 they cover 0.2 seconds of the clip.
    EXPECT_NEAR(plain->position(), 0.2, 0.05);
    plain->pause();
    EXPECT_FALSE(plain->isPlaying());
    // From 0.4 there are 0.1 seconds left, which pitch 2 plays in 3 frames: still playing after 2,
    // over after 4.
    plain->setPosition(0.4);
    plain->pause(false);
    world.frames(2);
    EXPECT_TRUE(plain->isPlaying());
    world.frames(2);
    EXPECT_FALSE(plain->isPlaying());

    expectError(address + "x");
    plain->setClip(none);
    plain->play();
    for (int i = 0; i < 10'000 && none->isLoading(); ++i) usleep(1000);
    world.frame();
    EXPECT_FALSE(plain->isPlaying()); // ends, and doesn't wait for ever
    destroyNow(clip);
    destroyNow(none);
}
