/*
 * Feeds raw mouse, finger, key, stick and wheel events into the static Input and checks what it
 * reports frame by frame. The feed calls put events in, beginFrame turns them into the state of
 * the new frame, and the queries then read that state. Several events may be fed before one
 * beginFrame, and much of what is checked here is how they are spread over frames so that no press
 * or release is lost. A first finger also drives the mouse position and button 0, so many tests
 * look at both sides.
 */
#include "engine/machine/Input.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct InputTest : testing::Test {
    // Input is static and outlives a test. Without a reset on both sides, a held button or finger
    // would reach the next test.
    void SetUp() override { Input::reset(); }
    void TearDown() override { Input::reset(); }
};

TEST_F(InputTest, PressShorterThanAFrameIsStretchedOverTwo) {
    Input::feedMouseButton(0, true);
    Input::feedMouseButton(0, false);
    Input::feedKey(Key::A, true);
    Input::feedKey(Key::A, false);
    Input::beginFrame();
    // Both events came before the first beginFrame, yet the release waits: frame 1 reports down
    // and held, frame 2 reports up, frame 3 reports neither.
    EXPECT_TRUE(Input::mouseButtonDown(0) && Input::mouseButton(0) && !Input::mouseButtonUp(0));
    EXPECT_TRUE(Input::keyDown(Key::A) && Input::key(Key::A));
    Input::beginFrame();
    EXPECT_TRUE(!Input::mouseButton(0) && Input::mouseButtonUp(0));
    EXPECT_TRUE(Input::keyUp(Key::A));
    Input::beginFrame();
    EXPECT_FALSE(Input::mouseButtonUp(0) || Input::keyUp(Key::A));
}

TEST_F(InputTest, FlickWithinAFrameBeginsWhereItWasMade) {
    const auto flick = [](bool mouse) {
        // The second round must not start with the mode and position that the mouse round left
        // behind.
        Input::reset();
        if (mouse) {
            Input::feedMouse({10, 20});
            Input::feedMouseButton(0, true);
            Input::feedMouse({200, 20});
            Input::feedMouseButton(0, false);
        } else {
            Input::feedFinger(7, TouchPhase::Began, {10, 20});
            Input::feedFinger(7, TouchPhase::Moved, {200, 20});
            Input::feedFinger(7, TouchPhase::Ended, {200, 20});
        }
    };
    for (bool mouse : {true, false}) {
        flick(mouse);
        Input::beginFrame();
        EXPECT_TRUE(Input::mouseButtonDown(0)) << mouse;
        // Pixel 10 is reported as 10.5. The move to 200 was already fed, but it has to wait for
        // the frame of the release, or a drag would seem to start at its end.
        EXPECT_EQ(Input::mousePosition().x, 10.5f) << mouse;
        Input::beginFrame();
        EXPECT_TRUE(Input::mouseButtonUp(0)) << mouse;
        EXPECT_EQ(Input::mousePosition().x, 200.5f) << mouse;
    }
}

TEST_F(InputTest, TwoFingers) {
    Input::feedFinger(70, TouchPhase::Began, {10, 20});
    Input::beginFrame();
    ASSERT_EQ(Input::touches().size(), 1u);
    EXPECT_TRUE(Input::touchSupported());
    EXPECT_TRUE(Input::mouseButtonDown(0));
    EXPECT_EQ(Input::mousePosition(), (Vector2{10.5f, 20.5f}));
    Input::feedFinger(71, TouchPhase::Began, {100, 20});
    Input::feedFinger(71, TouchPhase::Moved, {110, 20});
    Input::beginFrame();
    // Finger 70 was fed nothing for this frame, so it rests. Finger 71 gets the number 1: fingerId
    // is a small number handed out by Input, not the one that was fed.
    EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Stationary);
    EXPECT_EQ(Input::touches()[1].fingerId, 1);
    EXPECT_EQ(Input::mousePosition().x, 10.5f) << "only the first finger drives the mouse";
    Input::feedFinger(70, TouchPhase::Ended, {10, 20});
    Input::beginFrame();
    EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Ended) << "stays listed for one frame";
    EXPECT_TRUE(Input::mouseButtonUp(0));
    Input::feedFinger(72, TouchPhase::Began, {50, 50});
    Input::beginFrame();
    // An ASSERT, because the lines below index the second touch and must not run on a shorter
    // list.
    ASSERT_EQ(Input::touches().size(), 2u);
    // Finger 71 keeps its number 1 and moves to the front of the list. Finger 70 has left and
    // freed 0, which 72 takes over.
    EXPECT_EQ(Input::touches()[0].fingerId, 1);
    EXPECT_EQ(Input::touches()[1].fingerId, 0) << "the smallest free number";
    EXPECT_FALSE(Input::mouseButton(0)) << "a second finger doesn't take over";
}

TEST_F(InputTest, ModeChangesOnlyWhileNothingIsPressed) {
    Input::feedMouseButton(0, true);
    Input::beginFrame();
    // The held button keeps Input in mouse mode, so this finger neither switches the mode nor
    // shows up in the touches.
    Input::feedFinger(1, TouchPhase::Began, {5, 5});
    Input::beginFrame();
    EXPECT_TRUE(Input::mousePresent());
    EXPECT_TRUE(Input::touches().empty());
    Input::feedMouseButton(0, false);
    Input::beginFrame();
    // The release has had its own frame by now and nothing is pressed, so a new finger may switch
    // the mode.
    Input::feedFinger(2, TouchPhase::Began, {5, 5});
    Input::beginFrame();
    EXPECT_FALSE(Input::mousePresent());
    EXPECT_EQ(Input::touches().size(), 1u);
}

// A touch screen on a desk: its mouse is shaken by each tap.
TEST_F(InputTest, AFingerIsHeardWhileTheMouseMoves) {
    // Four rounds: each starting mode, with the shake of the mouse fed before and after the finger
    // in the same frame.
    for (const bool wasMouse : {false, true})
        for (const bool isBefore : {false, true}) {
            SCOPED_TRACE(testing::Message() << wasMouse << isBefore);
            Input::setMode(wasMouse);
            Input::beginFrame();
            if (isBefore) Input::feedMouse({301, 300});
            Input::feedFinger(0, TouchPhase::Began, {10, 20});
            if (!isBefore) Input::feedMouse({301, 300});
            Input::beginFrame();
            EXPECT_TRUE(Input::mouseButtonDown(0));
            EXPECT_EQ(Input::mousePosition(), (Vector2{10.5f, 20.5f}));
            Input::feedFinger(0, TouchPhase::Ended, {10, 20});
            // The mouse moves in the very frame of the lift. Touch mode has to last until the
            // release is reported.
            Input::feedMouse({302, 300});
            Input::beginFrame();
            EXPECT_TRUE(Input::touchSupported() && Input::mouseButtonUp(0));
            // A lifted finger stays listed for one frame. This one lets it go before the next
            // round sets the mode.
            Input::beginFrame();
        }
}

// It came while the mouse was held, and rests on the screen.
TEST_F(InputTest, AFingerThatNobodyHeardHidesNoClick) {
    Input::feedMouseButton(0, true);
    Input::beginFrame();
    Input::feedFinger(1, TouchPhase::Began, {5, 5});
    Input::beginFrame();
    Input::feedMouseButton(0, false);
    // The start of this finger was ignored, so its move must not switch to touch mode either, or
    // the release fed beside it would go unseen.
    Input::feedFinger(1, TouchPhase::Moved, {6, 5});
    Input::beginFrame();
    EXPECT_TRUE(Input::mousePresent() && Input::mouseButtonUp(0));
}

TEST_F(InputTest, ANewFingerMayHaveTheNumberOfOneThatIsJustLifted) {
    const auto feed = [](TouchPhase phase, float x) { Input::feedFinger(0, phase, {x, 20}); };
    feed(TouchPhase::Began, 10);
    Input::beginFrame();
    feed(TouchPhase::Ended, 10);
    // The same number is lifted and pressed again within one frame. The release is reported first
    // and the new press a frame later, at 90 where it began and not at 95 where it had moved.
    feed(TouchPhase::Began, 90);
    feed(TouchPhase::Moved, 95);
    Input::beginFrame();
    EXPECT_TRUE(Input::mouseButtonUp(0));
    Input::beginFrame();
    EXPECT_TRUE(Input::mouseButtonDown(0));
    EXPECT_EQ(Input::mousePosition().x, 90.5f);
    feed(TouchPhase::Began, 50); // without a lift between
    feed(TouchPhase::Moved, 99);
    Input::beginFrame();
    EXPECT_EQ(Input::touches().size(), 1u);
    Input::beginFrame();
    EXPECT_EQ(Input::mousePosition().x, 99.5f) << "the first one is heard on";
    feed(TouchPhase::Ended, 99);
    // The first frame lists the touch as ended, the second drops it.
    Input::beginFrame();
    Input::beginFrame();
    EXPECT_TRUE(Input::touches().empty());
}

TEST_F(InputTest, AxesReachExactlyOne) {
    Input::feedKey(Key::UpArrow, true);
    Input::feedKey(Key::A, true);
    // A stick or trigger fed with 1 reads -1 on its axis: the sign is turned. The exact
    // comparisons also demand that a full deflection isn't rounded to something just below one.
    Input::feedStick(Input::Stick::RightY, 1);
    Input::feedStick(Input::Stick::RightTrigger, 1);
    Input::feedWheel(-1);
    Input::beginFrame();
    EXPECT_EQ(Input::axis("Vertical"), 1);
    EXPECT_EQ(Input::axis("F-Horizontal"), -1);
    EXPECT_EQ(Input::axis("R-Vertical"), -1);
    EXPECT_EQ(Input::axis("Trigger"), -1);
    EXPECT_FLOAT_EQ(Input::axis("Mouse ScrollWheel"), -0.1f);
    // The wheel counts for one frame only, so without a new event the axis falls back to 0.
    Input::beginFrame();
    EXPECT_EQ(Input::axis("Mouse ScrollWheel"), 0);
}

TEST_F(InputTest, AnInputMethodKeepsTheKeysThatItUses) {
    // Presses and releases Return over two frames and tells whether the press was seen both as a
    // key and as a key stroke. The release leaves the key up for the next call.
    const auto presses = [](bool isWriting) {
        if (isWriting) Input::writeAt({0, 0, 10, 10});
        Input::feedKey(Key::Return, true);
        Input::beginFrame();
        const bool isSeen = Input::keyDown(Key::Return) && !Input::keyStrokes().empty();
        // A text field has to announce itself for each frame. Leaving this out, as presses(false)
        // does, means that the field is gone.
        if (isWriting) Input::writeAt({0, 0, 10, 10});
        Input::feedKey(Key::Return, false);
        Input::beginFrame();
        return isSeen;
    };
    EXPECT_TRUE(presses(true));
    Input::writeAt({0, 0, 10, 10});
    Input::feedComposition("あこ");
    Input::beginFrame();
    EXPECT_FALSE(presses(true));
    Input::writeAt({0, 0, 10, 10});
    Input::feedComposition("");
    // The composition ends and its text arrives as a stroke without a key. The Return that
    // presses() feeds next falls into the same frame, so it still belongs to the input method.
    Input::feedKey(Key::None, true, "アコ");
    EXPECT_FALSE(presses(true)) << "it has ended the words, and comes with them";
    EXPECT_TRUE(presses(true)) << "the next one is hers";
    Input::writeAt({0, 0, 10, 10});
    Input::feedComposition("あこ");
    Input::beginFrame();
    // The composition was never ended here. Once no field calls writeAt, it must stop holding keys
    // back, or Return would stay dead.
    EXPECT_TRUE(presses(false)) << "the field has gone, and nobody tells the end of the words";
}

}
