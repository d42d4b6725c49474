/*
 * Opens windows and presses a button in a simulated page, frame by frame. The first test destroys
 * a page under its window at three stages of the window's appearance, then checks that the next
 * window still opens and closes. The second builds a button from text and compares its scale
 * during and after a press.
 */
#include "tests/tools/LocalServer.h"
#include "tests/ui/pages/PageWorld.h"
#include "ui/SimpleDialog.h"

using namespace engine;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

TEST_F(PageWorld, AWindowGoesWithItsPageAndTheNextOneOpens) {
    Resources::open(LocalServer::world() / "packaged.bundle");
    const auto yes = [](SimpleDialog*) { return true; };
    for (const int frames : {1, 5, 60}) { // before it has a curtain, while it comes, and when it stands
        Object* page = Object::createRect("Page", canvas->transform());
        int closed = 0;
        Ref<SimpleWindow> window = SimpleDialog::createOk(page->rect(), "", "?", yes, yes);
        const auto gone = onDestroyed(*window).subscribe([&](auto) { ++closed; });
        world.frames(frames);
        EXPECT_EQ(SimpleWindow::WindowCount(), 1);
        // No close() comes first: the window has to leave the count and report its destruction
        // once through this and the release below, with no frame in between.
        destroyNow(page);
        SingletonClassCollection::release(); // as a restart does
        EXPECT_EQ(SimpleWindow::WindowCount(), 0);
        EXPECT_EQ(closed, 1);
    }
    const Ref<SimpleWindow> next = SimpleDialog::createOk(canvas->rect(), "", "?", yes, yes);
    world.frames(60);
    EXPECT_TRUE(next->IsCompletelyVisible());
    EXPECT_TRUE(next->Body());
    next->close();
    world.frames(60);
    EXPECT_EQ(SimpleWindow::WindowCount(), 0);
}

TEST_F(PageWorld, AButtonWithoutPartsShrinksAsAWhole) {
    Object* button = read("Press  size=(200, 200)\n"
                          "    @Image\n"
                          "    @UI.UIFlipButton\n"
                          "        changeRootVisibleInfo_ = {useNormalVisible_ = true, usePressedVisible_ = true, "
                          "normalVisible_ = {useScale_ = true, scale_ = (1, 1)}, "
                          "pressedVisible_ = {useScale_ = true, scale_ = (0.9, 0.9)}}\n");
    button->transform()->setParent(canvas->transform(), false);
    world.frames(2);
    finger(TouchPhase::Began, {360, 640});
    // The pressed scale is checked right after the press, while the way back to 1 is given 40
    // frames.
    EXPECT_NEAR(button->transform()->localScale().x, 0.9f, 0.001f);
    finger(TouchPhase::Ended, {360, 640});
    world.frames(40);
    EXPECT_NEAR(button->transform()->localScale().x, 1, 0.001f);
}
