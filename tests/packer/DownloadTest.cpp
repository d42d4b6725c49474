#include "launcher/LocalServer.h"
#include <gtest/gtest.h>

namespace fs = std::filesystem;

// What a device fetches until it has all of the sample world, with its music. Each file lies there by its name, and
// once more by its content for devices that still run; a folder that was packed long ago has those that have gone
// since, too.
TEST(Download, StaysSmall) {
    uintmax_t bytes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(LocalServer::world() / "assets")) {
        const fs::path kind = entry.path().extension();
        if ((kind == ".bundle" || kind == ".cpk") && entry.path().stem().string().size() == 32)
            bytes += entry.file_size();
    }
    EXPECT_GT(bytes, 10'000'000u);
    EXPECT_LT(bytes, 46'000'000u) << "delete " << LocalServer::world()
                                  << " if you have removed something, and try again";
}
