/*
 * Opens simple dialogs over a page and feeds them taps, clicks and keys while they come, stand and
 * go. The tests record answers in captured variables, run a number of frames to reach the moment
 * they want, and use WindowCount() or a Ref that has turned false to see that a window is gone.
 * Those that depend on exact frames load the dialog first with readDialog(). Where the way a
 * window comes in matters, the random seed is fixed before it is created.
 */
#include "assets/SceneResources.h"
#include "engine/Random.h"
#include "engine/widgets/InputField.h"
#include "launcher/LocalServer.h"
#include "tests/ui/pages/PageWorld.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/windows/SimpleDialog.h"

using namespace engine;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

// What a window shows is in its place a frame later then, and not whenever it has been read.
static Ref<Object> readDialog() {
    Resources::open(LocalServer::world() / "packaged.bundle");
    return SceneResources::load<Object>("SimpleDialog");
}

TEST_F(PageWorld, AWindowGoesWithItsPageAndTheNextOneOpens) {
    Resources::open(LocalServer::world() / "packaged.bundle");
    const auto yes = [](SimpleDialog*) { return true; };
    for (const int frames : {1, 5, 60}) { // before it has a curtain, while it comes, and when it stands
        Object* page = Object::createRect("Page", canvas->transform());
        int closed = 0;
        Ref<SimpleWindow> window = SimpleDialog::createOk(page->rect(), "", "?", yes, yes);
        // Counts the end of the window itself, which has to come even when its page is destroyed
        // under it.
        const auto gone = onDestroyed(*window).subscribe([&](auto) { ++closed; });
        world.frames(frames);
        EXPECT_EQ(SimpleWindow::WindowCount(), 1);
        destroyNow(page);
        SingletonClassCollection::release(); // as a restart does
        EXPECT_EQ(SimpleWindow::WindowCount(), 0);
        EXPECT_EQ(closed, 1);
    }
    const Ref<Object> body = readDialog();
    const Ref<SimpleWindow> next = SimpleDialog::createOk(canvas->rect(), "", "?", yes, yes);
    world.frames(60);
    EXPECT_TRUE(next->IsCompletelyVisible());
    EXPECT_TRUE(next->Body());
    next->close();
    world.frames(60);
    EXPECT_EQ(SimpleWindow::WindowCount(), 0);
}

TEST_F(PageWorld, AnOpenQuestionGoesWithThePageThatAsked) {
    Resources::open(LocalServer::world() / "packaged.bundle");
    for (const int frames : {1, 5, 60}) {
        Object* page = Object::createRect("Page", canvas->transform());
        int answers = 0;
        // The page going away must neither throw nor count as a yes, however far the window has
        // come.
        SimpleDialog::onYes(*page->add<Image>(), {.text = "?", .parent = page->rect()}, [&] { ++answers; });
        world.frames(frames);
        EXPECT_EQ(SimpleWindow::WindowCount(), 1);
        EXPECT_NO_THROW(destroyNow(page)) << frames;
        EXPECT_EQ(SimpleWindow::WindowCount(), 0);
        EXPECT_EQ(answers, 0);
    }
}

TEST_F(PageWorld, AQuickTapWaitsForTheWindow) {
    const Ref<Object> body = readDialog();
    const auto no = [](SimpleDialog*) { return false; };
    Vector2 button;
    tap({1, 1}); // or the first one could be the second of a test before
    for (const bool isDoubleTap : {false, true}) {
        world.frames(90);
        // This tap hits the place where the button will be, since the same seed brings it there
        // again. The tap on the window is then the second of a pair begun before it came and must
        // not press the button, so another tap is needed 30 frames later. In the first round the
        // single tap is held and presses once the window stands.
        if (isDoubleTap) tap(button); // what was there before
        engine::Random::seed(1);      // the window comes in the same way
        int pressed = 0;
        const Ref<SimpleWindow> window =
            SimpleDialog::createOk(canvas->rect(), "", "?", [&](SimpleDialog*) { return ++pressed > 0; }, no);
        while (!window->Body()) world.frame();
        world.frames(2);
        button = window->Body()->getInChildren<UI::UIButtonEx>()->transform()->position().xy();
        tap(button);
        EXPECT_EQ(pressed, 0) << "nothing in it can be touched while it comes";
        EXPECT_FALSE(window->IsCompletelyVisible());
        world.frames(30);
        EXPECT_EQ(pressed, isDoubleTap ? 0 : 1);
        if (isDoubleTap) tap(button);
        EXPECT_EQ(pressed, 1);
        world.frames(60);
        EXPECT_FALSE(window);
    }
}

TEST_F(PageWorld, ReturnSaysYesToTheFrontmostQuestion) {
    const Ref<Object> body = readDialog();
    std::string said;
    // The comma operator adds the letter first and then returns true, after which the dialog
    // closes.
    const auto says = [&](char what) { return [&said, what](SimpleDialog*) { return said += what, true; }; };
    const auto press = [&] {
        for (const bool down : {true, false}) {
            Input::feedKey(Key::Return, down);
            world.frame();
        }
    };
    SimpleDialog::createYesNo(canvas->rect(), "", "?", says('y'), says('n'));
    world.frames(60);
    // This one lies over the yes/no question, so Return goes to it first: "o", and "y" after it
    // has gone.
    SimpleDialog::createOk(canvas->rect(), "", "!", says('o'));
    world.frames(2);
    press();
    EXPECT_EQ(said, "") << "it is still coming";
    world.frames(60);
    press();
    EXPECT_EQ(said, "o");
    press();
    EXPECT_EQ(said, "o") << "it is still going";
    world.frames(60);
    press();
    EXPECT_EQ(said, "oy");
    world.frames(60);
    EXPECT_EQ(SimpleWindow::WindowCount(), 0);

    auto answer =
        SimpleDialog::ask({.text = "Sell it?", .parent = canvas->rect(), .isFinal = true}).subscribe([&](bool isYes) {
            said += isYes ? 'Y' : 'N';
        });
    world.frames(60);
    press();
    world.frames(60);
    EXPECT_EQ(said, "oy") << "what can't be undone wants a click";
    // The question is still open here, with a callback that refers to the local said, so the
    // subscription is ended before that goes.
    answer.dispose();
    world.frames(60);
}

TEST_F(PageWorld, ReturnForATextClosesNoMessage) {
    const Ref<Object> body = readDialog();
    const auto press = [&] {
        for (const bool down : {true, false}) {
            Input::feedKey(Key::Return, down);
            world.frame();
        }
    };
    const auto yes = [](SimpleDialog*) { return true; };
    auto* field = widget<InputField>("field", {0, 1100, 720, 100});
    for (const bool isSent : {false, true}) { // it comes while she writes, or as an answer
        field->activate();
        world.frames(2);
        ASSERT_TRUE(field->isFocused());
        // With isSent the first Return ends the writing, so the next one closes the message.
        // Without it the field still has the focus, Return belongs to the text, and the message
        // stays until close().
        if (isSent) press();
        const Ref<SimpleWindow> message = SimpleDialog::createOk(canvas->rect(), "", "!", yes, yes);
        world.frames(60);
        press();
        world.frames(60);
        EXPECT_EQ(!message, isSent);
        if (message) message->close();
        world.frames(60);
    }
}

TEST_F(PageWorld, AFingerAndReturnGiveOneAnswer) {
    const Ref<Object> body = readDialog();
    std::string said;
    const auto says = [&](char what) { return [&said, what](SimpleDialog*) { return said += what, true; }; };
    const Ref<SimpleWindow> window = SimpleDialog::createYesNo(canvas->rect(), "", "?", says('y'), says('n'));
    world.frames(60);
    // The first button found is the "no" one, as the answer "n" shows.
    const Vector2 no = window->Body()->getInChildren<UI::UIButtonEx>()->transform()->position().xy();
    finger(TouchPhase::Began, no);
    // Return is pressed while the finger is still down on "no". It must not add a "y", and lifting
    // the finger gives the one answer.
    for (const bool down : {true, false}) {
        Input::feedKey(Key::Return, down);
        world.frame();
    }
    finger(TouchPhase::Ended, no);
    world.frames(60);
    EXPECT_EQ(said, "n");
    EXPECT_FALSE(window);
}

TEST_F(PageWorld, AQuickTapWaitsForWhatAWindowCovers) {
    const Ref<Object> body = readDialog();
    int pressed = 0;
    // The taps at (360, 1200) fall in this button, which spans 0 to 720 across and 1100 to 1280
    // along the other axis.
    widget<Button>("behind", {0, 1100, 720, 180})->onClick.add([&] { ++pressed; });
    const auto yes = [](SimpleDialog*) { return true; };
    const Ref<SimpleWindow> window = SimpleDialog::createOk(canvas->rect(), "", "?", yes);
    world.frames(60);
    tap({360, 1200});
    EXPECT_EQ(pressed, 0) << "it stands";
    world.frames(90);
    window->close();
    world.frames(2);
    // The window is still going, so the tap is kept and reaches the button behind it within the
    // next 30 frames.
    tap({360, 1200});
    EXPECT_EQ(pressed, 0);
    EXPECT_TRUE(window);
    world.frames(30);
    EXPECT_EQ(pressed, 1);
}

TEST_F(PageWorld, AQuickClickLandsOnWhatStillMoves) {
    const Ref<Object> body = readDialog();
    const auto no = [](SimpleDialog*) { return false; };
    for (uint32_t seed = 1; seed < 9; ++seed) { // windows slide, roll and grow
        world.frames(90);
        engine::Random::seed(seed);
        int pressed = 0;
        const Ref<SimpleWindow> window =
            SimpleDialog::createOk(canvas->rect(), "", "?", [&](SimpleDialog*) { return ++pressed > 0; }, no);
        while (!window->Body()) world.frame();
        world.frames(2);
        const Vector2 button = window->Body()->getInChildren<UI::UIButtonEx>()->transform()->position().xy();
        // Unlike a tap, a click presses the button though the window still moves. It is aimed at
        // where the button was when its position was read, and the pointer must not be dragged
        // along.
        click(button);
        world.frames(30);
        EXPECT_EQ(pressed, 1) << seed;
        EXPECT_LT(distance(Input::mousePosition(), button), 1) << "the pointer stays where it is";
        world.frames(60);
    }
}

TEST_F(PageWorld, AButtonWithoutPartsShrinksAsAWhole) {
    // There are no child objects, so the scale acts on the root itself: 1 at rest, 0.9 while
    // pressed.
    Object* button = read("Press  size=(200, 200)\n"
                          "    @Image\n"
                          "    @UI.UIFlipButton\n"
                          "        changeRootVisibleInfo_ = {useNormalVisible_ = true, usePressedVisible_ = true, "
                          "normalVisible_ = {useScale_ = true, scale_ = (1, 1)}, "
                          "pressedVisible_ = {useScale_ = true, scale_ = (0.9, 0.9)}}\n");
    button->transform()->setParent(canvas->transform(), false);
    world.frames(2);
    finger(TouchPhase::Began, {360, 640});
    EXPECT_NEAR(button->transform()->localScale().x, 0.9f, 0.001f);
    finger(TouchPhase::Ended, {360, 640});
    // Growing back is given 40 frames, while the 0.9 above is checked right after the touch.
    world.frames(40);
    EXPECT_NEAR(button->transform()->localScale().x, 1, 0.001f);
}
