/*
 * Tests what is kept on disk: preferences, plain files and the device's id. Preferences live in
 * memory until save() writes them, and reload() puts the saved state back. The kill test forks a
 * child that saves without pause and checks that each kill leaves a whole, recent state. The other
 * tests cover replacing, listing and removing files, and an id that lasts as long as its file.
 */
#include "engine/files/Preferences.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

TEST(Preferences, OutliveARestartOnlyWhenSaved) {
    Preferences::eraseAll();
    Preferences::setInt("int", -5);
    Preferences::setFloat("float", 0.1f);
    // The tail is six bytes long, a line break, two quotes and three bytes of UTF-8, which gives
    // the 3,000,006 expected below. It also needs escaping in most text formats.
    Preferences::setText("text", std::string(3'000'000, 'x') + "\n\"あ\"");
    Preferences::setText("empty", "");
    Preferences::save();
    // This change and the erase come after save(), so reload() has to undo both.
    Preferences::setInt("int", 7);
    Preferences::erase("text");
    EXPECT_EQ(Preferences::getInt("int"), 7);
    EXPECT_FALSE(Preferences::has("text"));
    Preferences::reload();
    EXPECT_EQ(Preferences::getInt("int"), -5);
    EXPECT_EQ(Preferences::getFloat("float"), 0.1f);
    EXPECT_EQ(Preferences::getText("text").size(), 3'000'006u);
    EXPECT_TRUE(Preferences::has("empty"));
    EXPECT_EQ(Preferences::getText("empty", "default"), "");
    EXPECT_EQ(Preferences::getText("none", "default"), "default");
    EXPECT_EQ(Preferences::getInt("float", 3), 3); // of another kind
    Preferences::eraseAll();
    Preferences::save();
    Preferences::reload();
    EXPECT_FALSE(Preferences::has("int"));
}

// The child saves pair after pair until it is killed; the two values of a pair are always alike.
TEST(Preferences, AreWholeAfterAKillAtAnyMoment) {
    int highest = 0;
    for (int round = 0; round < 30; ++round) {
        int began[2];
        ASSERT_EQ(pipe(began), 0);
        pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            Preferences::reload();
            // The child goes on from the last saved number, so the numbers don't fall from round
            // to round. The loop has no end; the child must not return into the test runner.
            for (int i = Preferences::getInt("first");; ++i) {
                Preferences::setInt("first", i);
                // The length changes with each save, from 0 to 49,999: i = 7 gives 55,433 % 50,000
                // = 5,433. Old and new states therefore differ in size, and a mix of them would
                // not go unseen.
                Preferences::setText("padding", std::string(static_cast<size_t>(i * 7919 % 50000), 'p'));
                Preferences::setInt("last", i);
                Preferences::save();
                // The byte tells the parent that a save is complete. Without it a slow start could
                // get the child killed before it had saved anything.
                [[maybe_unused]] ssize_t told = write(began[1], "x", 1);
            }
        }
        char first;
        ASSERT_EQ(read(began[0], &first, 1), 1); // however busy the machine is
        // Waits from 3,000 microseconds in the first round to 23,619 in the last, so that the
        // kills fall at different points of a save.
        usleep(static_cast<useconds_t>(3000 + round * 711));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(began[0]);
        close(began[1]);
        Preferences::reload();
        ASSERT_EQ(Preferences::getInt("first"), Preferences::getInt("last"));
        ASSERT_GE(Preferences::getInt("first"), highest);
        highest = Preferences::getInt("first");
    }
    EXPECT_GT(highest, 0);
    // Nothing half written may stay behind from the saves that were cut off.
    for (const Files::Entry& entry : Files::list(Files::settingsPath())) EXPECT_FALSE(entry.name.ends_with(".part"));
}

TEST(Files, ReadWriteAndList) {
    std::string folder = Files::temporaryPath() + "/files";
    Files::write(folder + "/b", "two");
    Files::write(folder + "/b", "2");
    Files::write(folder + "/sub/c", "");
    Files::write(folder + "/a", "one");
    EXPECT_EQ(Files::readText(folder + "/b"), "2");
    EXPECT_EQ(Files::read(folder + "/sub/c"), base::Bytes());
    EXPECT_EQ(Files::read(folder + "/none"), std::nullopt);
    // A missing file gives an empty optional, but a folder in place of a file is an error.
    EXPECT_THROW(Files::read(folder), Files::Error);
    EXPECT_THROW(Files::write(folder, "x"), Files::Error);
    std::string names;
    for (const Files::Entry& entry : Files::list(folder)) names += entry.name + (entry.isFolder ? "/ " : " ");
    EXPECT_EQ(names, "a b sub/ "); // and nothing left over from writing
    EXPECT_TRUE(Files::remove(folder));
    EXPECT_FALSE(Files::remove(folder));
    EXPECT_TRUE(Files::list(folder).empty());
    EXPECT_GT(Files::freeBytes(Files::temporaryPath()).value_or(0), 0u);
    EXPECT_EQ(Files::freeBytes("/no such folder"), std::nullopt);
}

TEST(Device, KeepsItsIdInTheDataFolder) {
    Device first, second;
    EXPECT_EQ(first.id.size(), 32u);
    EXPECT_EQ(first.id, second.id);
    Files::remove(Files::settingsPath() + "/device");
    // With its file gone the id is made anew, so it isn't derived from the machine.
    EXPECT_NE(Device().id, first.id);
    EXPECT_GT(first.memoryMegabytes, 100);
    EXPECT_GE(first.processors, 1);
    base::DateTime instant = base::DateTime::of(2020, 7, 1, 12);
    first.now = [&] { return instant; };
    // 540 minutes are nine hours, so noon becomes 21 o'clock. Equality compares the moment and not
    // the hour shown, which is why localNow() still equals instant.
    first.minutesAhead = [](base::DateTime) { return 540; };
    EXPECT_EQ(first.localNow().hour(), 21);
    EXPECT_EQ(first.localNow(), instant);
}
