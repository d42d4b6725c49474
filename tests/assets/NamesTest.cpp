#include "app/AssetPathConverter.h"
#include "assets/Loader.h"
#include <gtest/gtest.h>

using IO::Loader;

TEST(AssetNames, StorageNames) {
    EXPECT_EQ(Loader::getHashFileName("jp/assets/scene/binaryTableAssets.bundle"),
              "jp/assets/scene/ccd3b2480e3cdb3de8e6463595baf0c5.bundle");
    EXPECT_EQ(Loader::getHashFileName("scriptAssets"), "21f922c997e0ce6d37edd5d592364480");
    EXPECT_EQ(Loader::combineURL("http://a/", "/b"), "http://a/b");
    EXPECT_EQ(Loader::combineURL("", "/b"), "/b");
    EXPECT_EQ(Loader::combineURL("a/", ""), "a/");
}

TEST(AssetNames, FoldersOfShortNames) {
    Config::AssetPathConverter converter;
    EXPECT_EQ(converter.PrefixNames().size(), 114u);
    EXPECT_EQ(converter.convertAssetBundlePath("chr3_1001"), "hd/image/chara/chr3_1001.bundle");
    EXPECT_EQ(converter.convertAssetBundlePath("sharedAssets"), "hd/sharedAssets.bundle");
    EXPECT_EQ(converter.convertAssetBundlePath("foo"), "assets/scene/foo.bundle");
    EXPECT_EQ(converter.convertAssetBundlePath("chr11_0001"), "hd/image/chara/chr11_0001.bundle");
    EXPECT_EQ(converter.convertBundleUrl("chr11_0001"), "hd/avatar/parts/chr11_0001.bundle");
    EXPECT_EQ(converter.convertUrl("bgm_title.ogg"), "hd/sound/bgm_title.ogg");
    EXPECT_TRUE(converter.checkAssetPath("chr3_1001"));
    EXPECT_FALSE(converter.checkAssetPath("skill_anim_1"));
}
