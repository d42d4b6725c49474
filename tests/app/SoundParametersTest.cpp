#include "app/SoundConfigsParameters.h"
#include "engine/files/Bundle.h"
#include "engine/sound/Sound.h"
#include "sound/SoundACBLoader.h"
#include "tests/assets/AssetWorld.h"
#include "tests/tables/TableBundle.h"

namespace {
struct SoundFiles : AssetWorld {};
}

TEST_F(SoundFiles, ComeOutOfTheirBundles) {
    begin();
    const Config::SoundConfigsParametersAdx parameters;
    EXPECT_NE(run(parameters.loadAcfFile()), nullptr);
    EXPECT_NE(run(parameters.loadAcbFile()), nullptr);

    auto handler = run(Common::SoundACBLoader::load("se"));
    ASSERT_NE(engine::Sound::sheet("se"), nullptr);
    EXPECT_FALSE(engine::Sound::sheet("se")->cues().empty());
    handler->Dispose();
    EXPECT_EQ(engine::Sound::sheet("se"), nullptr);
}

TEST(SoundConfigs, ReadTheTables) {
    TableBundle tables;
    tables.add("sound_effect", R"({"0": {"key": "tap", "fileName": "tap_a", "volume": 0.5, "highCent": 40.9}})");
    tables.add("music", R"({"home": {"fileName": "bgm_home", "volume": 1}})");
    const Config::SoundConfigsParametersEngine parameters;
    EXPECT_EQ(parameters.NumSound(), 1);
    EXPECT_EQ(parameters.getSoundInfo("0")->HighCent, 40);
    EXPECT_EQ(parameters.getMusicInfo("home")->FileName, "bgm_home");
    EXPECT_FALSE(parameters.getSoundInfo("1") || parameters.getMusicInfo("battle"));
}
