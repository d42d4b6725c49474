/*
 * Exports pictures while the device has no pictures folder, then sets one and exports again, to
 * see how the earlier files are carried into the new place. Name clashes and file times are
 * prepared between the two phases.
 */
#include "platform/FileExporter.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace fs = std::filesystem;
using namespace engine;

namespace {

TEST(FileExporter, TakesOlderPhotosAlong) {
    const std::string before = Files::persistentPath() + "/pictures/Photos/",
                      pictures = Files::temporaryPath() + "/home", folder = pictures + "/Photos/";
    const auto save = [](const std::string& name) {
        bool isSaved = false;
        // isSaved is read right after the call, so the callback has to run before export_ returns;
        // a later one would count as a failure.
        Common::FileExporter::export_("Photos", name, "png", base::bytesOf("new"), [&](bool ok) { isSaved = ok; });
        return isSaved;
    };
    for (const char* name : {"1", "2"}) EXPECT_TRUE(save(name)); // there was no other place
    // A day back, so that a copy stamped with the present time can't pass for the original.
    const auto day = fs::last_write_time(before + "1.png") - std::chrono::hours(24);
    fs::last_write_time(before + "1.png", day);
    Files::write(folder + "2.png", "another");

    device().pictures = pictures;
    for (const char* name : {"3", "4"}) EXPECT_TRUE(save(name));
    // The device is shared state, so the folder is reset before the checks.
    device().pictures.clear();
    EXPECT_EQ(Files::readText(folder + "1.png"), "new");
    EXPECT_EQ(fs::last_write_time(folder + "1.png"), day) << "albums sort by it";
    EXPECT_EQ(Files::readText(folder + "2.png"), "another");
    EXPECT_EQ(Files::list(before).size(), 1u) << "the second one has no place there";
}

}
