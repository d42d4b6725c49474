/*
 * Tests how the device hands links to the desktop and finds the folder for pictures. The fixture
 * points PATH at a folder of its own and puts a small script there as xdg-open, which writes down
 * the address it was given. Tests then wait for that note or for a log line, since the program
 * runs beside them. The settings of the environment are put back afterwards, because later tests
 * share the process.
 */
#include "engine/machine/Device.h"
#include "base/Log.h"
#include "engine/files/Files.h"
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// A folder that alone is searched for programs. Its xdg-open notes what it is asked to open.
class Desktop : public testing::Test {
protected:
    Desktop() { fs::create_directories(folder_); }
    ~Desktop() override {
        setenv("PATH", before_.c_str(), 1);
        fs::remove_all(folder_);
    }

    // The script writes to one file and then renames it, so whoever waits for "opened" finds the
    // address complete. mv needs its full path, as PATH holds nothing but this folder; printf is
    // built into the shell. The ending sets the exit status that the device gets to see.
    void install(const std::string& ending) {
        const std::string program = folder_ / "xdg-open";
        engine::Files::write(program, "#!/bin/sh\nprintf %s \"$1\" >" + (folder_ / "new").string() + "\n/bin/mv " +
                                          (folder_ / "new").string() + " " + (folder_ / "opened").string() + "\n" +
                                          ending + "\n");
        fs::permissions(program, fs::perms::owner_all);
        setenv("PATH", folder_.c_str(), 1);
    }
    // Waits up to 200 times 20 milliseconds, four seconds in all, and returns empty text if
    // nothing came. Removing the note makes the next call wait for its own address.
    std::string opened() const {
        const std::string file = folder_ / "opened";
        for (int i = 0; i < 200 && !fs::exists(file); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(20));
        const std::string address = engine::Files::readText(file).value_or("");
        fs::remove(file);
        return address;
    }

    const fs::path folder_ = fs::temp_directory_path() / ("desktop" + std::to_string(getpid()));
    const std::string before_ = std::getenv("PATH");
};

TEST_F(Desktop, OpensPagesAndMails) {
    install("exit 0");
    const engine::Device device;
    // This link must not be passed on. If it were, its address could turn up as the first one read
    // below.
    device.openLink("file:///etc/passwd");
    for (const char* address : {"https://example.org/?q=a b;c", "mailto:help@example.org?subject=a%20b&body=%0A"}) {
        device.openLink(address);
        // Blanks, semicolons, & and percent signs must arrive unchanged, so no shell may take the
        // address apart on the way.
        EXPECT_EQ(opened(), address);
    }
}

TEST_F(Desktop, SaysSoWhereNothingOpensAMail) {
    // Atomic, since the failure of a started program may be logged from another thread.
    std::atomic<int> told = 0;
    const base::LogListener log([&](const base::LogLine& line) {
        // The log may say that a mailto link failed but must not contain whose address it was.
        EXPECT_EQ(line.text.find("help@"), std::string::npos) << line.text;
        told += line.text.find("mailto") != std::string::npos;
    });
    const engine::Device device;
    setenv("PATH", folder_.c_str(), 1); // there is no such program
    device.openLink("mailto:help@example.org");
    EXPECT_EQ(told, 1);
    install("exit 3"); // there is one, but no mail program behind it
    device.openLink("mailto:help@example.org");
    // The program's exit status comes later than openLink() returns, so the second line has to be
    // waited for, unlike the first.
    for (int i = 0; i < 200 && told < 2; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(told, 2);
}

// What the desktop calls the folder stands in a file of its own.
TEST_F(Desktop, HasAFolderForPictures) {
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", folder_.c_str(), 1);
    setenv("XDG_CONFIG_HOME", folder_.c_str(), 1);
    struct Case {
        const char *file, *folder;
    };
    for (const auto& [file, folder] :
         {Case{"", "HOME/Pictures"},
          {"XDG_MUSIC_DIR=\"$HOME/音楽\"\nXDG_PICTURES_DIR=\"$HOME/画像\"\n", "HOME/画像"},
          {"XDG_PICTURES_DIR=\"/media/pictures\"\nXDG_VIDEOS_DIR=\"$HOME/v\"\n", "/media/pictures"},
          {"XDG_PICTURES_DIR=\n", "HOME/Pictures"}}) {
        // The first case writes no file and so tests the default for a missing one. Later cases
        // replace the file of the case before.
        if (*file) engine::Files::write(folder_ / "user-dirs.dirs", std::string_view(file));
        std::string expected = folder;
        // HOME points at the test folder by now, so $HOME/画像 must come out as a folder inside it.
        // An empty entry, as in the last case, falls back to Pictures.
        if (expected.starts_with("HOME")) expected.replace(0, 4, folder_.string());
        EXPECT_EQ(engine::desktopPictures(), expected) << file;
    }
    unsetenv("XDG_CONFIG_HOME");
    setenv("HOME", home.c_str(), 1);
}

}
