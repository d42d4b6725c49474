/*
 * Starts the real launcher without a window for two walks whose result folders lie within each
 * other, and checks that the second leaves the results of the first alone.
 */
#include "launcher/LocalServer.h"
#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

// Both may play at the same time.
TEST(Walk, LeavesWhatAWalkOfTheFolderWithItsNameHas) {
    const fs::path built = LocalServer::world().parent_path();
    // mkdtemp writes the final name into the buffer it is given, hence data(). The temporary
    // string lives until the path has copied the result.
    const fs::path all = mkdtemp((fs::temp_directory_path() / "corvanthe-walks-XXXXXX").string().data());
    const fs::path played = all / "played", changed = played / "changed/shop/buy/new.png";
    fs::create_directories(all / "walks/shop");
    fs::create_directories(changed.parent_path());
    // The order matters: shop.walk plays second, when its folder shop already contains the results
    // of shop/buy.
    for (const char* name : {"shop/buy.walk", "shop.walk"}) {
        // Written anew before each walk, so the last check tells what shop.walk did, whatever the
        // first walk did to its own folder.
        std::ofstream(changed) << "new";
        const fs::path walk = all / "walks" / name;
        std::ofstream(walk) << "wait \"タッチしてスタート\"\n";
        Process launcher;
        launcher.start({built / "bin/launcher", "--bin", built / "bin", "--world", LocalServer::world(), "--played",
                        played, "--headless", "--walk", walk},
                       all / "log");
        EXPECT_EQ(launcher.wait(120), 0) << std::ifstream(all / "log").rdbuf();
    }
    EXPECT_TRUE(fs::exists(played / "shop/buy/client.log"));
    EXPECT_TRUE(fs::exists(changed));
    EXPECT_FALSE(fs::exists(played / "shop/persistent")) << "each walk would keep the same downloaded bundles";
    fs::remove_all(all);
}

}
