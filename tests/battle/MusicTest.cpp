// The music of a battle, and what special attacks make of it.
#include "battle/BattleSoundPlayer.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "sound/CorePlayerEngine.h"
#include "sound/Player.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

extern engine::Ref<Sound::CorePlayer> testSoundCorePlayer; // beside the test parameters

namespace {

// Knows what plays, without a sound.
struct Music : Sound::CorePlayerEngine {
    // Answers at once that it is ready, so the tests needn't wait for the player to become valid.
    void setup(Callback callback, std::function<void()>) override { callback(true); }
    void setBGMVolume(float) override {}
    bool IsBGMPlaying() const override { return !playing.empty(); }
    std::string getPlayingMusicId() const override { return playing; }
    void playBGM(const std::string& musicId, Callback callback, bool) override {
        playing = musicId;
        if (callback) callback(true);
    }
    void stopBGM() override { playing.clear(); }
    std::string playing;
};

struct BattleMusic : testing::TestWithParam<bool> { // whether pieces fade into each other
    BattleMusic() {
        // Time follows the frames and not the clock, so a fade takes the same number of frames on
        // any machine.
        engine::Time::setVirtual(true);
        music = engine::Object::create("music")->add<Music>();
        // The fake is in place before the player is set up, and clear() first drops what an
        // earlier test may have left there.
        testSoundCorePlayer = music;
        Sound::Player::clear();
        Sound::Player::setup(nullptr);
        battle->setup(GetParam());
    }
    ~BattleMusic() override {
        // This runs before the members are destroyed, so the player lets go of the engine while
        // the world still holds it.
        Sound::Player::clear();
        testSoundCorePlayer = nullptr;
    }

    // Members are made from top to bottom: parameters and world must be there before `battle`,
    // whose object is created in that world.
    std::shared_ptr<void> parameters = onlyTestParameters();
    engine::World world;
    Music* music = nullptr;
    BattleSoundPlayer* battle = engine::Object::create("battle")->add<BattleSoundPlayer>();
};

TEST_P(BattleMusic, WantedWhileThatOfASpecialAttackFadesIsHeardAfterIt) {
    ASSERT_TRUE(Sound::Player::IsValid());
    battle->playBGM("night");
    world.frames(150);
    battle->changePlayBGM("special", nullptr);
    world.frames(150);
    EXPECT_EQ(music->playing, "special");
    battle->changeStopBgm(1);
    world.frames(30); // on the way back
    // "night" is due to come back at this moment. The new wish has to outlive that return, and 300
    // frames leave time for the fades.
    battle->playBGM("boss");
    world.frames(300);
    EXPECT_EQ(music->playing, "boss");
    battle->playBGM("dawn"); // and what follows later isn't kept back
    world.frames(150);
    EXPECT_EQ(music->playing, "dawn");
}

TEST_P(BattleMusic, AfterASpecialAttackWithTheMusicOfTheAreaTheNextPieceBegins) {
    ASSERT_TRUE(Sound::Player::IsValid());
    battle->playBGM("night");
    world.frames(150);
    // The piece that is wanted plays already. This must not leave the player believing that a
    // special attack still holds the music, or "boss" would never begin.
    battle->changePlayBGM("night", nullptr);
    world.frames(150);
    battle->changeStopBgm(1);
    world.frames(150);
    battle->playBGM("boss");
    world.frames(150);
    EXPECT_EQ(music->playing, "boss");
}

// Runs each test with and without fades, so the numbers of frames have to be enough for both.
INSTANTIATE_TEST_SUITE_P(, BattleMusic, testing::Bool());

}
