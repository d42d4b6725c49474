/*
 * Tries the script files on a real disk, in a temporary folder per test that is removed
 * afterwards. One test looks for script texts in a folder tree, the other saves the messages of a
 * parsed script and reads them back with the parser the game's player uses.
 */
#include "script/compiler/BCParser.h"
#include "script/compiler/BCScriptIO.h"
#include "script/player/MirelFennicPlayer.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

namespace fs = std::filesystem;

namespace {

struct ScriptFiles : testing::Test {
    // mkdtemp writes the final name into the temporary string, which lives until the end of the
    // statement, long enough for folder to copy it.
    ScriptFiles() { folder = mkdtemp((fs::temp_directory_path() / "corvanthe-scripts-XXXXXX").string().data()); }
    ~ScriptFiles() override {
        // A test may have moved into the folder, so the old working directory comes back before it
        // is removed.
        fs::current_path(before);
        fs::remove_all(folder);
    }
    fs::path folder, before = fs::current_path();
};

}

TEST_F(ScriptFiles, FindsTheTextsOfAFolder) {
    fs::create_directories(folder / "src/deep");
    for (const char* name : {"a.txt", "deep/b.txt", "c.json", ".hidden.txt", "locked.txt"})
        std::ofstream(folder / "src" / name) << "a = 1";
    // A text that can only be read is passed over, like the hidden one and the one with another
    // extension.
    fs::permissions(folder / "src/locked.txt", fs::perms::owner_read);
    fs::current_path(folder);
    std::vector<std::string> found = Fennic::BCScriptIO::traverseDir("src");
    std::sort(found.begin(), found.end());
    EXPECT_EQ(found, (std::vector<std::string>{"src/a.txt", "src/deep/b.txt"}));
    EXPECT_TRUE(Fennic::BCScriptIO::traverseDir("nowhere").empty());
}

TEST_F(ScriptFiles, WritesTheLinesAsTheGameReadsThem) {
    BCParser parser;
    ASSERT_TRUE(parser.process("talk", "{\nおはよう\nリラ\n}\n"));
    using Lines = Common::FennicScript::MirelFennicPlayer::MessageLocalizer;
    for (bool isEnciphered : {false, true}) {
        ASSERT_TRUE(parser.save(folder, "_jp", isEnciphered));
        std::stringstream stored;
        stored << std::ifstream(folder / "talk_stringtable_jp.json.txt").rdbuf();
        EXPECT_EQ(stored.str().starts_with("{\"message"), !isEnciphered);
        auto table = Lines::parse(stored.str());
        // The lines of a message are stored as one, joined by a backslash and an n, not by a real
        // line break.
        EXPECT_EQ(table.at(base::hashName("talk:0")).at(base::hashName("jp")), "おはよう\\nリラ");
    }
    // The folder appears only after the first attempt to save, so success depends on a later one.
    std::thread later([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        fs::create_directory(folder / "late");
    });
    EXPECT_TRUE(parser.save(folder / "late", "_jp", false)) << "it tries again";
    later.join();
}
