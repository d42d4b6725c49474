/*
 * Checks the installer against a server made of files in a folder. The fixture serves two small
 * files and the lists that describe them; each test runs the check for updates, then the download,
 * and looks at the names requested and the content stored. The check has to come first, since it
 * reads the lists that the download works from. The last test uses the downloader beneath it
 * directly.
 */
#include "boot/Installer.h"
#include "app/Configs.h"
#include "assets/AssetInstaller2.h"
#include "base/Codec.h"
#include "engine/files/Files.h"
#include "tests/assets/AssetWorld.h"
#include <gmock/gmock.h>

namespace {

// A server with file lists beside those of the sample world.
struct InstallerTest : AssetWorld {
    InstallerTest() {
        pack();
        serve("common/Android/a.bin", "first");
        serve("common/Android/b.bin", "second");
        // The sizes match the contents served above, 5 bytes for "first" and 6 for "second". A
        // file whose stored size differs from its list counts as incomplete.
        list("common/Android/externalAssets.json.txt.gz", R"({"a.bin": {"hash": 1, "size": 5, "ver": 1},
                                                             "b.bin": {"hash": 2, "size": 6, "ver": 1}})");
        list("rev/Android/localAssets.json.txt.gz", "{}");
    }
    void serve(const std::string& path, std::string_view content) {
        engine::Files::write(folder / "world/assets" / path, content);
    }
    // Lists are served gzipped, as the installer expects them.
    void list(const std::string& path, std::string_view json) {
        serve(path, base::textOf(base::gzip(base::bytesOf(json))));
    }
    // Sorted, because downloads may finish in a different order each time. Calling this also
    // empties the record of requests, and so some calls ignore the result.
    std::vector<std::string> fetched() {
        std::vector<std::string> names;
        for (const std::string& path : requests()) names.push_back(path.substr(path.rfind('/') + 1));
        std::sort(names.begin(), names.end());
        return names;
    }
    const std::string external = "externalAssets.json.txt.gz", internal = "localAssets.json.txt.gz";
};

}

TEST_F(InstallerTest, InstallsWhatTheListsSayIsNew) {
    begin();
    Installer installer;
    EXPECT_TRUE(run(installer.isUpdateAssets(false)));
    // Drops the requests for the lists themselves, so that the next count holds only what the
    // install fetched.
    fetched();
    EXPECT_EQ(run(installer.installAssets()), 1);
    EXPECT_EQ(fetched().size(), 5u) << "two files, the tables in two bundles, and the scripts";
    EXPECT_EQ(storedText("b.bin"), "second");
    EXPECT_FALSE(installer.isUpdateParameterAssets());
    EXPECT_FALSE(run(installer.isUpdateAssets(false)));

    // A new version of one, and of another only half is left.
    serve("common/Android/b.bin", "newer!");
    // The new b.bin is again 6 bytes long, so only its raised version tells that it changed.
    list("common/Android/externalAssets.json.txt.gz", R"({"a.bin": {"hash": 1, "size": 5, "ver": 1},
                                                         "b.bin": {"hash": 2, "size": 6, "ver": 2}})");
    // One byte of five is left of a.bin, so it has to be fetched again although its version is the
    // same.
    engine::Files::write(engine::Files::persistentPath() + "/a.bin", std::string_view("f"));
    EXPECT_FALSE(run(installer.isUpdateAssets(true))) << "the external list doesn't count";
    EXPECT_TRUE(run(installer.isUpdateAssets(false)));
    fetched();
    run(installer.installAssets());
    EXPECT_THAT(fetched(), testing::ElementsAre("a.bin", "b.bin"));
    EXPECT_EQ(storedText("b.bin"), "newer!");
}

TEST_F(InstallerTest, ABrokenListEndsTheCheckAndNothingIsStored) {
    begin();
    serve("rev/Android/localAssets.json.txt.gz", "no list at all");
    Installer installer;
    auto check = installer.isUpdateAssets(false).run();
    ASSERT_TRUE(framesUntil([&] { return check.isDone(); }));
    // The text isn't gzip, so the check ends with an error. Neither list is kept, and the
    // installer still reports that an update is due.
    EXPECT_TRUE(check.error());
    EXPECT_EQ(Configs::ExternalFileListJSON(), "");
    EXPECT_TRUE(installer.isUpdateParameterAssets());
}

TEST_F(InstallerTest, WhoStopsIsNotCalledBack) {
    begin();
    int calls = 0;
    auto list = base::Value::map({{"a.bin", base::Value::map({{"size", int64_t(5)}})}});
    IO::AssetInstaller2::install(list, [&] { calls++; });
    // Three frames let the download begin; the sixty after the stop give a late answer time to
    // arrive and be counted.
    engine::World::Instance().frames(3);
    IO::AssetInstaller2::stop();
    engine::World::Instance().frames(60);
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(IO::AssetInstaller2::Progress(), 0);
    IO::AssetInstaller2::install(base::Value::map(), [&] { calls++; });
    // An empty list is finished at once: the callback comes inside install(), without a frame, and
    // progress is 1.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(IO::AssetInstaller2::Progress(), 1);
}
