/*
 * Checks the packed bundle format by writing bundles in memory and opening them again, from a file
 * or from bytes. The sample mixes an empty entry, one with settings, and a long one that packs
 * well. One test reads it back through a file, the other damages it at random and reads whatever
 * still opens.
 */
#include "engine/files/BundleFile.h"
#include "base/Codec.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>

using base::bytesOf;
using engine::BundleFile;

namespace {

const std::string long_g(5000, 'a');

base::Bytes sample() {
    return BundleFile::write("pageAssets", {{"Pages/Home.template", "template", bytesOf("home")},
                                            {"a.png", "texture", bytesOf(""), base::Value::map({{"border", 5}})},
                                            {"b.txt", "text", bytesOf("text")},
                                            {"c.txt", "text", bytesOf(long_g)}});
}

}

TEST(BundleFile, FindsAssetsBehindATag) {
    base::Bytes bytes = sample();
    std::string file = std::filesystem::temp_directory_path() / "corvanthe-bundle-test";
    // The 32 characters put before the bundle match the offset of 32 given to open() below;
    // without that offset the file has to be refused.
    std::ofstream(file) << std::string(32, '0') << base::textOf(bytes);
    auto bundle = BundleFile::open(file, base::crc32(bytes), 32);
    ASSERT_TRUE(bundle);
    EXPECT_TRUE(BundleFile::open(file, 0, 32)) << "a second time";
    EXPECT_FALSE(BundleFile::open(file, 1, 32)) << "another CRC";
    EXPECT_FALSE(BundleFile::open(file)) << "the tag is no bundle";
    // The file goes before the entries are read, so an open bundle must not need its path any
    // more.
    std::filesystem::remove(file);

    EXPECT_EQ(bundle->name(), "pageAssets");
    EXPECT_EQ(bundle->entries().size(), 4u);
    ASSERT_TRUE(bundle->find("pages/HOME.template"));
    EXPECT_EQ(base::textOf(bundle->find("pages/HOME.template")->bytes), "home");
    EXPECT_EQ(base::textOf(bundle->find("c.txt")->bytes), long_g);
    EXPECT_LT(bytes.size(), long_g.size()) << "what can be packed is";
    EXPECT_EQ(bundle->find("a.png")->settings["border"].asInt(), 5);
    EXPECT_TRUE(bundle->find("b.txt")->settings.isNull());
    EXPECT_FALSE(bundle->find("pages"));
    // "A" and "a" count as one name, since lookup ignores case.
    EXPECT_THROW(BundleFile::write("x", {{"A", "", {}}, {"a", "", {}}}), std::runtime_error);
}

TEST(BundleFile, RefusesOrReadsDamagedFiles) {
    base::Bytes good = sample();
    std::mt19937 random(1);
    size_t opened = 0;
    for (int i = 0; i < 100'000; i++) {
        base::Bytes bad = good;
        // The remainder is below the old size, so this cut shortens the file and may empty it; the
        // loop below then stops before a division by zero.
        if (i % 3 == 0) bad.resize(random() % bad.size());
        for (unsigned n = random() % 3; n > 0 && !bad.empty(); n--) bad[random() % bad.size()] = uint8_t(random());
        if (auto bundle = BundleFile::open(bad)) {
            opened++;
            // Summing touches every byte of an entry, so a range that reaches outside the file
            // would be read here.
            for (const auto& entry : bundle->entries()) base::crc32(entry.bytes);
        }
    }
    EXPECT_LT(opened, 100'000u);
}
