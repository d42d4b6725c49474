/*
 * Plays sound effects through the cue sheet player and checks which requests share a handle. The
 * parameters hand it a sheet that is made in memory from one recorded tone, while the sound_effect
 * table tells it the keys. Both must be in place before setup, and setup needs some frames before
 * it reports success.
 */
#include "sound/CorePlayerAdx.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/sound/Sound.h"
#include "sound/PlayerConfig.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/OwnParameters.h"
#include "tests/tools/TestParameters.h"
#include <fstream>
#include <gtest/gtest.h>

namespace {

struct Parameters : Sound::IParametersAdx {
    std::string CueSheetName() const override { return "se"; }
    std::string AwbFileName() const override { return ""; }
    File loadAcfFile() const override { return File::value(&empty); }
    File loadAcbFile() const override { return File::value(&sounds); }

    static engine::CueSheet::Files tones() {
        // The path is relative, so the test has to run from the folder that holds tests.
        std::ifstream in("tests/engine/data/tone.ogg", std::ios::binary);
        const auto tone = engine::SoundClip::fromOgg(base::Bytes(std::istreambuf_iterator<char>(in), {}));
        return engine::CueSheet::write({{1, "rise", tone}, {2, "other", tone}});
    }
    // The loaders are const but hand out pointers to these assets, hence mutable. The assets live
    // as long as the parameters.
    mutable engine::TextAsset empty{"acf", {}}, sounds{"acb", tones().catalogue};
};

}

TEST(CorePlayerAdx, BeginsASoundOnceAFrameHoweverManyAskForIt) {
    const OwnParameters<Sound::PlayerConfigAdx> parameters(std::make_unique<Parameters>());
    useTestParameters();
    GameTables tables;
    tables.set("sound_effect",
               R"({"rise": {"id": 1, "key": "rise", "fileName": "rise", "bundleName": "se", "volume": 1.0},
        "other": {"id": 2, "key": "other", "fileName": "other", "bundleName": "se", "volume": 1.0},
        "hum": {"id": 3, "key": "hum", "fileName": "other", "bundleName": "se", "volume": 1.0, "loop": true}})");
    engine::World world;
    auto* player = engine::Object::create("sound")->add<Sound::CorePlayerAdx>();
    bool isReady = false;
    player->setup([&](bool success) { isReady = success; }, nullptr);
    world.frames(10);
    ASSERT_TRUE(isReady);

    const int first = player->playSE("rise");
    ASSERT_NE(first, -1);
    // Within one frame the same key gives back the sound that already plays. Another key, another
    // owner or a looping sound gets a handle of its own.
    EXPECT_EQ(player->playSE("rise"), first);
    EXPECT_NE(player->playSE("other"), first);
    EXPECT_NE(player->playSE("rise", "hers"), first) << "somebody else stops it";
    EXPECT_NE(player->playSE("hum"), player->playSE("hum")) << "each of them is ended by itself";

    player->stopSE(first);
    const int again = player->playSE("rise");
    EXPECT_NE(again, first) << "that one was stopped";
    // A new frame ends the sharing, so the same key starts a new sound.
    world.frame();
    EXPECT_NE(player->playSE("rise"), again);
    // The sheet is registered by name outside the player, so it is taken out for the tests that
    // follow.
    engine::Sound::removeSheet("se");
}
