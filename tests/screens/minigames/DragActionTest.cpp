/*
 * Checks that a drag counts as moving in all frames of a stroke, however many frames a second
 * there are. Stroked notes for each frame whether the input saw a way, and the test feeds a finger
 * at its own pace of 60 reports a second while the world runs at another. For each rate the finger
 * moves, rests, moves again, lifts and comes down anew.
 */
#include "screens/minigames/drag/DragAction.h"
#include "engine/Time.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct Stroked : Scenario::MiniGame::DragAction::BodyBase {
    std::string BindName() const override { return ""; }
    std::string BinderPrefix() const override { return ""; }
    void eachUpdate() override {
        fInput_.update(true);
        isMoved = fInput_.IsLastDragged && wayOf(fInput_.LastDraggedParam).length() > 0;
    }
    bool isMoved = false;
};
struct DragActionTest : Page {};

}

// A finger tells of itself 60 times a second, and most frames of a quick display have no news of it.
TEST_F(DragActionTest, AStrokeIsOneAtAllFrameRates) {
    Stroked& game = *Object::create("Game")->add<Stroked>();
    for (const int rate : {20, 50, 60, 75, 120, 144, 240}) {
        SCOPED_TRACE(rate);
        Vector2 at{100, 100};
        int told = 0;
        const auto frames = [&](double seconds, float way) { // how many of them see it move
            int moved = 0;
            for (int i = 0; i < int(seconds * rate); ++i) {
                // Numbers the reports by time. A frame feeds the finger when this number has
                // changed, so at 240 frames a second about three out of four get nothing.
                const int news = int(Time::unscaledTime() * 60);
                if (std::exchange(told, news) != news) Input::feedFinger(0, TouchPhase::Moved, at += {way, 0});
                world.frame(1.0 / rate);
                moved += game.isMoved;
            }
            return moved;
        };
        Input::feedFinger(0, TouchPhase::Began, at);
        // The first tenth isn't counted, which gives the stroke time to get going.
        frames(0.1, 5);
        EXPECT_EQ(frames(0.5, 5), rate / 2);
        frames(0.1, 0);
        EXPECT_EQ(frames(0.5, 0), 0) << "it rests";
        frames(0.1, 5);
        Input::feedFinger(0, TouchPhase::Ended, at);
        // Frames have to pass here, so that the end of this touch is seen before the next one
        // begins.
        world.frames(2, 1.0 / rate);
        Input::feedFinger(0, TouchPhase::Began, at);
        EXPECT_EQ(frames(0.1, 0), 0) << "another one begins with nothing of it";
        Input::feedFinger(0, TouchPhase::Ended, at);
        world.frames(2, 1.0 / rate);
    }
}
