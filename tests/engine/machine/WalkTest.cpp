/*
 * Drives a Walk through one end of a socket pair, while the test plays both the sender of the
 * steps and the game. Each pass of a loop calls update with the time in seconds, which takes the
 * steps in order and returns false once "quit" is done. Taps arrive as touches in Input, so the
 * loops that play a game call beginFrame and react to ended touches. The answers are read from the
 * other end afterwards. A limit of 1000 frames keeps a stuck walk from hanging the tests.
 */
#include "engine/machine/Walk.h"
#include "engine/Pace.h"
#include "engine/machine/Input.h"
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace engine;

// What a player sees after each step, and what the walk player is told.
TEST(Walk, TapsWhatItSees) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    Input::reset();
    std::vector<Walk::Sight> seen;
    int taps = 0;
    {
        Walk walk(ends[1], {[&] { return seen; }, [](const std::string&) {}});
        // Five steps are sent at once and give five answers. "Other" is not on the screen, so
        // "until" has to pass over it and tap Start.
        const std::string steps = "wait \"Touch to start\"\ntap Start\nsee Gone\nuntil End tap Other Start\nquit\n";
        ASSERT_EQ(write(ends[0], steps.data(), steps.size()), ssize_t(steps.size()));
        int frame = 0;
        for (; walk.update(frame / 60.0) && frame < 1000; frame++) {
            Input::beginFrame();
            // The label goes on after a line break, and "wait" must still find the part it was
            // given.
            const auto show = [&](const Walk::Sight& start) { seen = {{"Touch to start\nnow", false, {5, 5}}, start}; };
            if (frame == 90) show({"Start", true, {}, true}); // it isn't tapped before it can be seen
            if (frame == 100) show({"Start", true, {100, 200}});
            // A tap that ends by frame 110 changes nothing. A later one brings End, which finishes
            // "until".
            for (const Touch& touch : Input::touches())
                if (touch.phase == TouchPhase::Ended && frame > 110) seen = {{"End", true, {}}};
            for (const Touch& touch : Input::touches())
                if (touch.phase == TouchPhase::Ended) taps += (touch.position - Vector2{100, 200}).length() < 1;
        }
        EXPECT_GT(frame, 270); // "see" gives it a moment
        EXPECT_LT(frame, 360); // "until" taps once a second
    }
    // At least one from "tap Start" and one from "until".
    EXPECT_GE(taps, 2);
    char said[1000];
    ssize_t size = read(ends[0], said, sizeof said);
    // The line breaks inside the failure are written as \n, so each answer stays on one line. A
    // failed "see" doesn't stop the later steps.
    EXPECT_EQ(std::string(said, size_t(size)),
              "ok\nok\n\"Gone\" isn't on the screen. There is:\\n    \"Touch to start\\nnow\"\nok\nok\n");
    close(ends[0]);
    Input::reset();
}

// A window opens and closes in frames, not in seconds. On a slow machine two taps would fall into one otherwise, and
// the second is lost.
TEST(Walk, LeavesTheGameTimeToAnswerATap) {
    for (const double rate : {12.0, 60.0}) {
        int ends[2];
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        Input::reset();
        int opensAt = 0, frame = 0;
        bool isTicked = false;
        {
            const auto look = [&]() -> std::vector<Walk::Sight> {
                if (isTicked) return {{"Game", true, {}}};
                return {{"OK", false, {10, 10}}, {"Agree", false, {20, 20}}};
            };
            Walk walk(ends[1], {look, [](const std::string&) {}});
            const std::string steps = "until Game tap OK Agree\nquit\n";
            ASSERT_EQ(write(ends[0], steps.data(), steps.size()), ssize_t(steps.size()));
            for (; frame < 1000 && walk.update(frame / rate); frame++) {
                Input::beginFrame();
                for (const Touch& touch : Input::touches()) {
                    if (touch.phase != TouchPhase::Ended) continue;
                    // The tap on OK, at x 10, opens the window 12 frames later, and a tap on
                    // Agree, at x 20, counts only from then on. That is a whole second at 12
                    // frames a second but a fifth of one at 60.
                    if (touch.position.x < 15)
                        opensAt = frame + 12;
                    else
                        isTicked = frame >= opensAt;
                }
            }
        }
        EXPECT_TRUE(isTicked) << rate << " frames a second";
        close(ends[0]);
        Input::reset();
    }
}

// On a busy machine many frames go by before a picture is there.
TEST(Walk, ComparesWhatHasBeenLoaded) {
    int ends[2], frame = 0, comparedAt = 0;
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    // Counts as work in progress for as long as it is held. The comparison must wait for it.
    Pace::Work loading = Pace::begin();
    const auto compare = [&](const std::string&, const std::string&, const std::string&) {
        comparedAt = frame;
        return std::string("no skirt");
    };
    Walk walk(ends[1], {.look = {}, .picture = {}, .compare = compare});
    const std::string steps = "compare a b c\nquit\n";
    ASSERT_EQ(write(ends[0], steps.data(), steps.size()), ssize_t(steps.size()));
    for (; frame < 1000 && walk.update(frame / 60.0); frame++) {
        Pace::frame();
        if (frame == 100) loading = nullptr;
    }
    // The work ends in frame 100, and the comparison follows only some 30 frames later, so that
    // what was loaded can be drawn.
    EXPECT_GE(comparedAt, 130);
    EXPECT_LT(comparedAt, 140);
    char said[100];
    // What compare returns is told as "different", yet the step itself still ends with ok.
    EXPECT_EQ(std::string(said, size_t(read(ends[0], said, sizeof said))), "different no skirt\nok\nok\n");
    close(ends[0]);
}
