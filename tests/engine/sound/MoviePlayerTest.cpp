/*
 * Drives a MoviePlayer frame by frame through preparing, playing, pausing, looping and stopping.
 * Requests such as prepare() and stop() are followed by a frame() before the status is read, since
 * that is where it changes.
 */
#include "engine/sound/MoviePlayer.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using engine::MoviePlayer;
using Status = MoviePlayer::Status;

TEST(MoviePlayer, playsToTheEndOrReportsAnError) {
    struct Case {
        const char* file;
        Status prepared, ended;
        int frames;
    };
    for (const Case& c : {Case{"tests/scenes/redblue.bytes", Status::Ready, Status::PlayEnd, 60},
                          {"tests/engine/data/tone.ogg", Status::Error, Status::Error, 0},
                          {"nowhere.webm", Status::Error, Status::Error, 0},
                          {"", Status::Error, Status::Error, 0}}) {
        MoviePlayer player;
        player.setFile(c.file);
        player.prepare();
        if (c.prepared == Status::Error) expectError("A movie can't be played");
        EXPECT_EQ(player.status(), Status::Stop); // it changes between frames only
        player.frame(1 / 60.0);
        EXPECT_EQ(player.status(), c.prepared) << c.file;
        if (c.prepared != Status::Ready) continue;
        EXPECT_EQ(player.width(), 64);
        player.start();
        int frames = 0, pictures = 0;
        for (; frames < 600; ++frames) {
            // Pausing for frames 10 to 19 must delay the end by those ten, hence c.frames + 10
            // below.
            player.pause(frames >= 10 && frames < 20);
            // frame() gives a picture only when there is a new one: 10 in about 70 calls.
            pictures += player.frame(1 / 60.0) != nullptr;
            if (player.status() != Status::Playing) break;
        }
        EXPECT_EQ(player.status(), c.ended);
        EXPECT_NEAR(frames, c.frames + 10, 2);
        EXPECT_EQ(pictures, 10);
    }
}

TEST(MoviePlayer, loopsUntilItIsStopped) {
    MoviePlayer player;
    player.setFile("tests/scenes/redblue.bytes");
    player.setLoop(true);
    player.start();
    // 200 frames are 3.3 seconds, more than three rounds of the one-second movie.
    for (int i = 0; i < 200; ++i) player.frame(1 / 60.0);
    EXPECT_EQ(player.status(), Status::Playing);
    player.stop();
    player.frame(1 / 60.0);
    EXPECT_EQ(player.status(), Status::Stop);
}
