#include "app/AssetPathConverter.h"
#include "assets/Loader.h"
#include "assets/MultiBuffersStream.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "core/SingletonClassCollection.h"
#include "tests/Copies.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>
#include <random>

using IO::AssetBundleManifestAccessor;
using IO::Loader;
using Param = AssetBundleManifestAccessor::Param;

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

// Where a request goes in the end.
TEST(AssetNames, AddressesOnTheServer) {
    useTestParameters();
    Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, Configs::LoadTarget::Server);
    Configs::setup("", "https://a.test", "pub", "", "", std::nullopt);
    Configs::InternalAssetVersion(5);
    Configs::ExternalAssetVersion(6);
    EXPECT_EQ(Loader::getBaseUrl("x", Configs::LoadTarget::Server, true, true), "https://a.test/rev/Android/jp/");
    EXPECT_EQ(Loader::getBaseUrl("x", Configs::LoadTarget::Server, false, false), "https://a.test/common/Android/");
    EXPECT_EQ(Loader::getBaseUrl("https://b/x", Configs::LoadTarget::Server, false, false), "");
    Config::AssetPathConverter converter;
    EXPECT_EQ(converter.convertManifestPath("rev", 5, true), "https://a.test/rev/Android/rev");
    EXPECT_EQ(converter.convertPath("sub/dir/bgm_a", ".x", false), "hd/sound/bgm_a.x");
    EXPECT_EQ(converter.convertPath("bgm_a", ".x", true), "https://a.test/common/Android/hd/sound/bgm_a.x");
    Configs::setLoadTargets(Configs::LoadTarget::Local, Configs::LoadTarget::Local, Configs::LoadTarget::Local);

    const std::string hashed = "ccd3b2480e3cdb3de8e6463595baf0c5"; // of binaryTableAssets
    Param known(1, base::Value::map({{"hash", "abc"}, {"crc", 1}})), unknown;
    EXPECT_EQ(known.CRCString, "CRC32000000000000000000000000001");
    struct {
        const char* url;
        bool isBundle, isHashed;
        std::optional<Param> param;
        std::string converted;
    } cases[] = {
        {"https://a/b/binaryTableAssets.bundle", true, true, known, "https://a/b/" + hashed + ".bundle.abc?h=abc"},
        {"https://a/b/binaryTableAssets.bundle", true, true, unknown, "https://a/b/" + hashed + ".bundle?t="},
        {"https://a/binaryTableAssets.ogg?x", false, true, {}, "https://a/" + hashed + ".ogg"},
        {"https://a/b/c.ogg", false, false, {}, "https://a/b/c.ogg"},
        {"https://a/b/c.ogg", false, false, known, "https://a/b/c.ogg?h=abc"},
        {"file:///b/binaryTableAssets.bundle", true, true, known, "file:///b/" + hashed + ".bundle"},
        {"http:nothing", true, true, {}, ""},
    };
    for (const auto& c : cases) {
        std::string converted = Loader::convertUrl(c.url, c.isBundle, c.isHashed, c.param);
        size_t query = converted.find("?t="); // differs each time
        EXPECT_EQ(converted.substr(0, query == converted.npos ? query : query + 3), c.converted) << c.url;
    }
    EXPECT_NE(Loader::getQuery(), Loader::getQuery());
    SingletonClassCollection::release(); // with the list of packaged files, which was empty here
}

TEST(MultiBuffersStream, ReadsOneBufferAfterTheOther) {
    IO::MultiBuffersStream stream;
    base::Bytes a{1, 2, 3}, b{4, 5, 6, 7}, out(8);
    stream.append(a, 99);
    stream.append({}, 0);
    stream.append(b, 4);
    EXPECT_EQ(stream.Length(), 7);
    std::vector<size_t> counts;
    for (size_t at = 0; counts.size() < 4; at += counts.back()) counts.push_back(stream.Read(out, at, 5));
    EXPECT_EQ(counts, (std::vector<size_t>{3, 4, 0, 0})) << "an empty buffer ends a read";
    EXPECT_EQ(out, (base::Bytes{1, 2, 3, 4, 5, 6, 7, 0}));
}

// A damaged list of files reads as one or is refused.
TEST(AssetManifest, DamagedListsAreRefusedOrReadable) {
    const base::Deployment& settings = base::Deployment::get();
    base::Value::Map entries;
    for (int i = 0; i < 20; i++)
        entries.set("hd/" + std::to_string(i) + ".bundle",
                    base::Value::map({{"crc", i}, {"size", 100}, {"hash", "0123456789abcdef"}, {"download", i % 3}}));
    std::string json = base::writeJson(entries);
    auto seal = [&](const base::Bytes& packed) {
        return base::encryptAes(base::bytesOf(settings.manifestKey), base::bytesOf(settings.manifestIv), packed);
    };
    AssetBundleManifestAccessor whole(seal(base::gzip(base::bytesOf(json))), 1);
    EXPECT_EQ(whole.getParams(1).size(), 7);
    EXPECT_EQ(whole.getTotalSize(2), 1300);
    EXPECT_TRUE(whole.diffList(whole).empty());
    EXPECT_FALSE(AssetBundleManifestAccessor({}, 1).IsReadable());
    for (const char* nothing : {"[]", "null", "{}"})
        EXPECT_TRUE(AssetBundleManifestAccessor(seal(base::gzip(base::bytesOf(std::string(nothing)))), 1).IsReadable());

    std::mt19937 random(1);
    const int copies = damagedCopies();
    int readable = 0;
    for (int i = 0; i < copies; i++) {
        std::string text = json;
        for (unsigned n = random() % 3; n < 3; n++) text[random() % text.size()] = char(random());
        base::Bytes bytes = base::gzip(base::bytesOf(text));
        if (i % 3 > 0) bytes[random() % bytes.size()] ^= 1 << random() % 8; // within the packed text
        bytes = seal(bytes);
        if (i % 3 == 2) bytes.resize(random() % bytes.size());
        AssetBundleManifestAccessor list(bytes, 1);
        readable += list.IsReadable();
        try {
            list.diffList(whole);
        } catch (const std::exception&) { // an entry that is none
        }
    }
    EXPECT_GT(readable, 0);
    EXPECT_LT(readable, copies);
}
