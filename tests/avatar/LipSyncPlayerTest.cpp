/*
 * Plays a voice line with a real sound clip and follows the music volume frame by frame: down to
 * 0.5 while somebody speaks, and gradually back afterwards. Stage sets up the sound side and puts
 * a line under a lip sync player; the volume itself is shared by the players, which is why one
 * that stops or is cleared must not raise it under another.
 */
#include "app/OptionParameters.h"
#include "avatar/MirelAvatarLipSyncPlayer.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "sound/CorePlayerEngine.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tests/tools/TestParameters.h"
#include <fstream>
#include <gtest/gtest.h>

using Common::Avatar::MirelAvatarLipSyncPlayer;
using Sound::Player;

extern engine::Ref<Sound::CorePlayer> testSoundCorePlayer; // beside the test parameters

namespace {

// Reports success at once, so that Player::setup in Stage has a usable player when it returns.
struct Music : Sound::CorePlayerEngine {
    void setup(Callback callback, std::function<void()>) override { callback(true); }
};

struct Stage {
    Stage() {
        // Frames then advance a clock of their own, and the frame counts in the test mean the same
        // time on any machine.
        engine::Time::setVirtual(true);
        std::ifstream in("tests/engine/data/tone.ogg", std::ios::binary);
        const auto tone = engine::SoundClip::fromOgg(base::Bytes(std::istreambuf_iterator<char>(in), {}));
        engine::Sound::addSheet("lines", engine::CueSheet::write({{1, "line", tone}}).catalogue);
        testSoundCorePlayer = engine::Object::create("music")->add<Music>();
        Player::setup(nullptr);
        voices->setup();
        turn(0.75f);
    }
    // Runs before the members are destroyed, so the sheet and the player go while the world still
    // exists.
    ~Stage() {
        engine::Sound::removeSheet("lines");
        Player::clear();
        testSoundCorePlayer = nullptr;
    }

    void turn(float volume) const { // what the slider does
        options->VoiceVolume = 1;
        options->IsEnableVoice = true;
        options->BgmVolume = volume;
        Player::setBGMVolume(volume);
    }
    void speak(MirelAvatarLipSyncPlayer& lips) const {
        voices->stopVoiceAll();
        voices->playVoice("lines", "line", -1);
        lips.play(1).subscribe();
    }

    // These are built in this order, before the constructor's body: the world has to exist before
    // the object that carries the voices is created.
    std::shared_ptr<void> parameters = onlyTestParameters();
    engine::World world;
    Sound::MirelVoicePlayer* voices = engine::Object::create("voices")->add<Sound::MirelVoicePlayer>();
    Singleton<Config::OptionParameters>::Pointer options = Singleton<Config::OptionParameters>::Instance();
};

}

TEST(LipSyncPlayer, LowersTheMusicForAllWhoSpeakAndGivesItBack) {
    Stage stage;
    ASSERT_TRUE(Player::IsValid());
    MirelAvatarLipSyncPlayer ako, mio;
    stage.speak(ako);
    stage.world.frames(10);
    EXPECT_FLOAT_EQ(Player::BGMVolume(), 0.5f);

    ako.stop(); // in the middle of her line
    stage.speak(mio);
    // Looks at the volume in each frame, since a short rise between the two speakers would be gone
    // by the end.
    for (int i = 0; i < 20; i++) {
        stage.world.frame();
        EXPECT_FLOAT_EQ(Player::BGMVolume(), 0.5f) << "another one answers at once";
    }
    ako.clear(); // who goes leaves the other one's alone
    stage.world.frames(5);
    EXPECT_FLOAT_EQ(Player::BGMVolume(), 0.5f);
    mio.clear();
    // After 15 frames the volume is still on its way, which shows a gradual return and not a jump;
    // 20 more bring it home.
    stage.world.frames(15);
    EXPECT_GT(Player::BGMVolume(), 0.5f);
    EXPECT_LT(Player::BGMVolume(), 0.75f);
    stage.world.frames(20);
    EXPECT_FLOAT_EQ(Player::BGMVolume(), 0.75f);

    stage.speak(ako);
    stage.world.frames(45); // it comes back
    EXPECT_GT(Player::BGMVolume(), 0.5f);
    // Falls into the middle of the return, which must then end at the new 0.2 and not at the 0.75
    // from which the music was lowered.
    stage.turn(0.2f);
    stage.world.frames(40);
    EXPECT_FLOAT_EQ(Player::BGMVolume(), 0.2f) << "the player has turned it down meanwhile";
}
