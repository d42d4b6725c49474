/*
 * Checks the player that uses the engine's own sound sources: effects with their handles first,
 * then music that fades. The first test feeds it a small set of parameters, and the second plays
 * resources by path without any. Both open the packaged bundle beforehand, because the sounds are
 * loaded from it.
 */
#include "sound/CorePlayerEngine.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "tests/tools/OwnParameters.h"
#include <gtest/gtest.h>

namespace {

// A key with two sounds, and one that is said to loop.
struct Parameters : Sound::IParametersEngine {
    // Ids run from "0" to one below this number, as text.
    int NumSound() const override { return 3; }
    int NumMusic() const override { return 1; }
    std::optional<Sound::SoundInfo> getSoundInfo(const std::string& id) const override {
        if (id == "0") return Sound::SoundInfo{"0", "tap", "scenes/ding", 0.5f, 0, false, -100, 100, 100};
        // With its empty key this entry counts as a second sound of "tap", which is why two can
        // play in one frame and a third can't.
        if (id == "1") return Sound::SoundInfo{"1", "", "scenes/ding", 0.5f, 0, false, -100, 100, 100};
        if (id == "2") return Sound::SoundInfo{"2", "hum", "scenes/ding", 1, 0, true};
        return std::nullopt;
    }
    std::optional<Sound::MusicInfo> getMusicInfo(const std::string&) const override { return std::nullopt; }
};

}

TEST(CorePlayerEngine, PlaysSingleSoundsByHandlesThatEndWithThem) {
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    const OwnParameters<Sound::PlayerConfigEngine> parameters(std::make_unique<Parameters>());
    engine::World world;
    auto* player = engine::Object::create("sound")->add<Sound::CorePlayerEngine>();
    bool isReady = false;
    player->setup([&](bool success) { isReady = success; }, nullptr);
    EXPECT_TRUE(isReady);
    world.frame();

    const int first = player->playSE("tap"), second = player->playSE("tap");
    EXPECT_NE(first, -1);
    EXPECT_NE(second, first);
    EXPECT_EQ(player->playSE("tap"), -1) << "a third time in one frame";
    EXPECT_EQ(player->playSE("nobody"), -1);
    player->stopSE(first);
    EXPECT_FALSE(player->isSEPlaying(first));
    const int reused = player->playSE("hum", "mine");
    // "hum" may have taken over what "tap" used, so a handle must stay tied to the sound it was
    // given for. Otherwise this would silence the wrong one.
    player->stopSE(first); // an old handle names nothing
    EXPECT_TRUE(player->isSEPlaying(reused));
    player->stopSEComments("mine");
    EXPECT_FALSE(player->isSEPlaying(reused));
    EXPECT_TRUE(player->isSEPlaying(second));

    bool isTold = false;
    // The callback must run before playBGM returns, since no frame passes until the check.
    player->playBGM("nothing", [&](bool success) { isTold = !success; }, false);
    EXPECT_TRUE(isTold);
}

TEST(CorePlayerEngine, LetsOnePieceOfMusicGoIntoTheNextAndIntoSilence) {
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    // Virtual time makes fades depend on the number of frames and not on how fast the machine is.
    engine::Time::setVirtual(true);
    engine::World world;
    auto* player = engine::Object::create("sound")->add<Sound::CorePlayerEngine>();
    EXPECT_FALSE(player->bgmPlayResource("scenes/nothing").isRunning());
    player->bgmPlayResource("scenes/ding");
    world.frames(70);
    EXPECT_TRUE(player->IsBGMPlaying());
    // Counts the children that play music: two while one piece fades into the other, one when the
    // old piece is gone.
    const auto sources = [&] {
        int count = 0;
        for (const engine::Transform* child : player->transform()->children()) count += child->name() == "bgm";
        return count;
    };
    player->bgmCrossFadeResource("scenes/ding", 0.5f);
    world.frames(10);
    EXPECT_EQ(sources(), 2);
    world.frames(40);
    EXPECT_EQ(sources(), 1);
    EXPECT_TRUE(player->IsBGMPlaying());
    player->bgmStopWWW(0.5f);
    // The second request must not shorten the fade. With 0.1 seconds the music would be silent
    // after the 20 frames below, but with 0.5 it is still heard then and ends within the next 20.
    EXPECT_FALSE(player->bgmStopWWW(0.1f).isRunning()) << "the first one goes on";
    world.frames(20);
    EXPECT_TRUE(player->IsBGMPlaying());
    world.frames(20);
    EXPECT_FALSE(player->IsBGMPlaying());
    // The setting is global and would otherwise reach into later tests.
    engine::Time::setVirtual(false);
}
