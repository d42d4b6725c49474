/*
 * Builds a small tree in a fresh temporary folder and checks that listing it leaves out editor
 * backups and the .git folder, follows linked folders and gives an empty list for a folder that
 * doesn't exist.
 */
#include "base/Folder.h"
#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

// What an author keeps elsewhere is hers, too; what her editor keeps here isn't.
TEST(Folder, HasWhatPeoplePutThere) {
    // mkdtemp writes the final name over the Xs, so it needs a string that can be changed.
    std::string made = fs::temp_directory_path() / "corvanthe-folder-XXXXXX";
    const fs::path all = mkdtemp(made.data()), content = all / "content";
    fs::create_directories(content / "bundles");
    fs::create_directories(content / ".git");
    fs::create_directories(all / "elsewhere");
    for (const char* name : {"content/theme", "content/theme~", "content/.theme.swp", "content/#theme#",
                             "content/theme.orig", "content/.git/theme", "elsewhere/note.txt"})
        std::ofstream(all / name) << "text";
    fs::create_directory_symlink(all / "elsewhere", content / "bundles/gun");
    // Vectors compare in order, so bundles must come before theme, and the linked note must appear
    // under the link's path, not its target's.
    const std::vector<fs::path> files{content / "bundles/gun/note.txt", content / "theme"};
    EXPECT_EQ(base::filesBelow(content), files);
    EXPECT_EQ(base::foldersIn(content / "bundles"), std::vector{content / "bundles/gun"});
    EXPECT_TRUE(base::filesBelow(content / "nowhere").empty());
    fs::remove_all(all);
}
