/*
 * Opens full-screen windows from a small made-up template and follows them from show to their
 * removal. The fixture sets up the root frame and then stops scaled time, so that whatever still
 * moves has to run on unscaled time. A window's body waits for an answer from a timer, and onClose
 * records in closes and closedWith how the window ended. The tests take it through a normal close,
 * a close before the answer, a missing template and a body that throws.
 */
#include "ui/windows/FullscreenWindow.h"
#include "tests/Errors.h"
#include "tests/ui/pages/PageWorld.h"

using namespace Common;
using FullscreenWindow::RootFrame;

namespace {

struct WindowBody : FullscreenWindow::BodyBaseT<WindowBody, int> {
    int answer = 0;
    static inline bool fails = false;
    static RootFrame* show(double seconds, std::function<void(WindowBody*)> onClose, const char* name = "WindowBody") {
        // With the time scale at 0, a timer on the scaled clock would never give its 7.
        auto process = engine::timer(seconds, engine::Clock::Unscaled).map([](int64_t) { return 7; });
        return showCore(
            name, "Title", toLazyLoading(process, 1),
            [](WindowBody* body, int got) {
                // The flag is static because this lambda captures nothing, so a test that sets it
                // has to reset it.
                if (fails) throw std::runtime_error("this body fails");
                body->answer = got;
            },
            onClose, true);
    }
};
COMPONENT(WindowBody)

struct FullscreenWindows : PageWorld {
    int closes = 0;
    WindowBody* closedWith = nullptr;
    std::function<void(WindowBody*)> onClose = [this](WindowBody* body) {
        closes++;
        closedWith = body;
    };

    void SetUp() override {
        PageWorld::SetUp();
        templates({R"(FullscreenWindow  margin=(0, 0, 0, 0)
    @CanvasGroup
    @InputSystem.SystemButtonListener
    @Animator  controller={line = "Idle; FadeIn; FadeOut"}  unscaledTime=true
    @Common.FullscreenWindow.RootFrame
        animator_ = .
        bodyRoot_ = Body
        titleLabel_ = Title
        closeBtn_ = Close
        systemBtnListner_ = .
    Body
    Title
        @UI.UITextEx
    Close
        @Image
        @UI.UIButtonEx)",
                   "WindowBody  margin=(0, 0, 0, 0)\n    @WindowBody"});
        bool isThere = false;
        RootFrame::staticSetup(canvas->transform(), [&] { isThere = true; });
        // The setup reports through a callback, so frames run until it has, 100 at most.
        for (int i = 0; i < 100 && !isThere; i++) world.frame();
        ASSERT_TRUE(isThere);
        engine::Time::setTimeScale(0); // windows open in a paused game, too
    }
    void TearDown() override {
        engine::Time::setTimeScale(1);
        PageWorld::TearDown();
    }
};

}

TEST_F(FullscreenWindows, ShowTheBodyWhenFrameAndAnswerAreReady) {
    engine::Ref<RootFrame> frame = WindowBody::show(0, onClose);
    ASSERT_TRUE(frame);
    world.frames(15);
    EXPECT_FALSE(frame->Body());
    world.frames(6);
    ASSERT_TRUE(frame->Body());
    EXPECT_EQ(static_cast<WindowBody*>(frame->Body())->answer, 7);
    EXPECT_EQ(RootFrame::AllRoots().size(), 1u);
    frame->close();
    // The second call is on purpose: closes must stay at 1.
    frame->close();
    EXPECT_EQ(closes, 1);
    EXPECT_TRUE(closedWith);
    // A Ref turns false once its object is destroyed. The frame is still there 20 frames after the
    // close and gone by 30.
    world.frames(20);
    EXPECT_TRUE(frame);
    world.frames(10);
    EXPECT_FALSE(frame);
    EXPECT_TRUE(RootFrame::AllRoots().empty());
}

TEST_F(FullscreenWindows, ClosedBeforeTheAnswerTellTheOpenerOnceWithoutABody) {
    engine::Ref<RootFrame> frame = WindowBody::show(2, onClose);
    world.frames(40);
    frame->close();
    EXPECT_EQ(closes, 1);
    EXPECT_FALSE(closedWith);
    world.frames(150);
    EXPECT_FALSE(frame);
    EXPECT_EQ(closes, 1);
}

TEST_F(FullscreenWindows, WithoutATemplateCloseAgain) {
    expectError("there is no template for the body");
    // No template has this name, so the window has to close by itself, with a null body for
    // onClose.
    engine::Ref<RootFrame> frame = WindowBody::show(0, onClose, "Nobody");
    world.frames(60);
    EXPECT_FALSE(frame);
    EXPECT_EQ(closes, 1);
    EXPECT_FALSE(closedWith);
}

TEST_F(FullscreenWindows, WhoseBodyFailsCloseAgain) {
    expectError("this body fails");
    WindowBody::fails = true;
    engine::Ref<RootFrame> frame = WindowBody::show(0, onClose);
    world.frames(60);
    WindowBody::fails = false;
    EXPECT_FALSE(frame);
    EXPECT_EQ(closes, 1);
    EXPECT_FALSE(closedWith);
}
