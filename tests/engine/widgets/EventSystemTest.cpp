/*
 * Feeds fingers and mouse presses to a running world and checks which handlers hear of them, and
 * in which order. Widgets derived from Recorder append their name and the event to one static
 * string, so the order between different widgets shows too. Each take() empties that string, so an
 * expectation covers only what came since the last one; the fixture empties it before a test,
 * since statics outlive tests. The last two tests count a button's clicks and ask hitAll()
 * directly.
 */
#include "engine/widgets/Button.h"
#include "engine/widgets/Opening.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

// Writes down all that comes, as "name+enter".
struct Recorder : Component,
                  PointerEnterHandler,
                  PointerExitHandler,
                  PointerDownHandler,
                  PointerUpHandler,
                  PointerClickHandler {
    static inline std::string all;
    static std::string take() { return std::exchange(all, {}); }
    void say(const char* what) { all += (all.empty() ? "" : " ") + name() + what; }
    void pointerEnter(PointerEvent&) override { say("+in"); }
    void pointerExit(PointerEvent&) override { say("+out"); }
    void pointerDown(PointerEvent&) override { say("+down"); }
    void pointerUp(PointerEvent&) override { say("+up"); }
    // Any count above 1 reads "+click2", so a third quick click would look like the second.
    void pointerClick(PointerEvent& e) override { say(e.clickCount > 1 ? "+click2" : "+click"); }
};
struct Draggable : Recorder, BeginDragHandler, DragHandler, EndDragHandler, DropHandler {
    void beginDrag(PointerEvent&) override { say("+begin"); }
    void drag(PointerEvent&) override { say("+drag"); }
    void endDrag(PointerEvent&) override { say("+end"); }
    void drop(PointerEvent&) override { say("+drop"); }
};

struct EventSystemTest : Page {
    void SetUp() override {
        Page::SetUp();
        Recorder::take();
    }
};

TEST_F(EventSystemTest, EntersAndLeavesChainsExactly) {
    // The child's place counts from its parent's corner: it covers 100 to 200 on both axes, the
    // parent 100 to 400. So {150, 150} lies in both, {350, 350} only in the parent.
    auto* parent = widget<Recorder>("parent", {100, 100, 300, 300});
    widget<Recorder>("child", {0, 0, 100, 100}, parent->transform());
    finger(TouchPhase::Began, {150, 150});
    EXPECT_EQ(Recorder::take(), "child+in parent+in child+down") << "press and enter come in one frame";
    finger(TouchPhase::Moved, {350, 350});
    EXPECT_EQ(Recorder::take(), "child+out") << "the parent holds the finger already";
    finger(TouchPhase::Ended, {350, 350});
    EXPECT_EQ(Recorder::take(), "child+up parent+out") << "another one lies below: no click";

    // The mouse behaves like a finger: it enters nothing until it is pressed, and each release leaves everything.
    Input::feedMouse({150, 150});
    world.frame();
    EXPECT_EQ(Recorder::take(), "");
    click({150, 150});
    // With the mouse the down comes before the enters, with a finger after them.
    EXPECT_EQ(Recorder::take(), "child+down child+in parent+in child+up child+click child+out parent+out");
    click({150, 150});
    EXPECT_EQ(Recorder::take(), "child+down child+in parent+in child+up child+click2 child+out parent+out");
}

TEST_F(EventSystemTest, DragBeginsTenPixelsFromThePress) {
    auto* list = widget<Draggable>("list", {0, 0, 400, 400});
    widget<Recorder>("row", {0, 0, 400, 100}, list->transform());
    finger(TouchPhase::Began, {50, 50});
    finger(TouchPhase::Moved, {57, 50});
    Recorder::take();
    // This step is only 4 pixels long, but the distance counts from the press: 57 - 50 = 7 began
    // nothing, 61 - 50 = 11 does. The row has no drag handler, so its parent gets the drag and the
    // row loses its press.
    finger(TouchPhase::Moved, {61, 50});
    EXPECT_EQ(Recorder::take(), "list+begin row+up list+drag") << "what was pressed gets no click any more";
    finger(TouchPhase::Stationary, {61, 50});
    EXPECT_EQ(Recorder::take(), "") << "drags come only with movement";
    finger(TouchPhase::Ended, {61, 50});
    EXPECT_EQ(Recorder::take(), "list+drop list+end row+out list+out");

    // Without a drag handler a press stays a click, however far it moves.
    widget<Recorder>("plain", {0, 500, 700, 100});
    finger(TouchPhase::Began, {50, 550});
    finger(TouchPhase::Moved, {650, 550});
    finger(TouchPhase::Ended, {650, 550});
    EXPECT_EQ(Recorder::take(), "plain+in plain+down plain+up plain+click plain+out");
}

TEST_F(EventSystemTest, BlocksAreCounted) {
    widget<Recorder>("below", {0, 0, 400, 400});
    finger(TouchPhase::Began, {50, 50});
    Recorder::take();
    // A block makes the finger leave at once, without waiting for a frame. Each call gives its own
    // hold: releasing the first leaves the second in force.
    auto first = events->block();
    EXPECT_EQ(Recorder::take(), "below+out");
    auto second = events->block();
    first.release();
    EXPECT_EQ(EventSystem::current(), events) << "found while blocked";
    std::vector<Hit> hits;
    events->hitAll({50, 50}, hits);
    EXPECT_TRUE(hits.empty());
    finger(TouchPhase::Stationary, {50, 50});
    second.release();
    world.frame();
    EXPECT_EQ(Recorder::take(), "below+in") << "a finger that was down enters";
    // The block dropped the press for good, so neither an up nor a click follows here.
    finger(TouchPhase::Ended, {50, 50});
    EXPECT_EQ(Recorder::take(), "below+out") << "but presses nothing";
}

TEST_F(EventSystemTest, AWindowThatNeverGoesHoldsNoPressForEver) {
    widget<Recorder>("below", {0, 0, 400, 400});
    auto* window = widget<Recorder>("window", {0, 500, 100, 100});
    Opening closing(window->transform(), [](bool) {}, Opening::Side::Behind);
    const std::string click = "below+in below+down below+up below+click below+out";
    // The point lies outside of the window, yet the press is held back. The window stays active to
    // the end of the test, so only a limit to the wait, reached within 300 frames, can let the
    // press through.
    finger(TouchPhase::Began, {350, 350});
    finger(TouchPhase::Ended, {350, 350});
    EXPECT_EQ(Recorder::take(), "") << "it waits until the window has gone";
    world.frames(300);
    EXPECT_EQ(Recorder::take(), click);
    finger(TouchPhase::Began, {150, 250});
    finger(TouchPhase::Ended, {150, 250});
    EXPECT_EQ(Recorder::take(), click) << "the next one doesn't wait";
}

// Who taps again since her first press had to wait for the window doesn't mean what lies behind it.
TEST_F(EventSystemTest, ASecondPressCountsFromWhenTheFirstHasLanded) {
    widget<Recorder>("below", {0, 0, 400, 400});
    auto* window = widget<Recorder>("window", {200, 200, 400, 400});
    {
        // The press is still held after 66 frames. The end of this scope destroys the opening, and
        // within 3 more frames the press has landed.
        Opening opening(window->transform(), [](bool) {});
        finger(TouchPhase::Began, {350, 350});
        finger(TouchPhase::Ended, {350, 350});
        world.frames(66);
        EXPECT_EQ(Recorder::take(), "");
    }
    world.frames(3);
    EXPECT_NE(Recorder::take(), "");
    Opening closing(window->transform(), [](bool) {}, Opening::Side::Behind);
    window->object()->setActive(false);
    // About 70 frames lie between the two touches, but only a few between the landing of the first
    // and this one.
    finger(TouchPhase::Began, {350, 350});
    EXPECT_NE(Recorder::take(), "") << "it doesn't wait until the window has gone";
}

TEST_F(EventSystemTest, HandlersMayTakeTheModulesAway) {
    auto* button = widget<Button>("button", {0, 0, 400, 400});
    int pressed = 0;
    // The listener destroys the very modules that may be handing it the click, so nothing may use
    // them after it returns. Each later press runs on the modules that the press before it has
    // added; 2 taps and 2 clicks make 4.
    button->onClick.add([&] {
        ++pressed;
        Object* object = events->object();
        destroyNow(object->get<MouseInputModule>());
        destroyNow(object->get<TouchInputModule>());
        events->reset();
        object->add<MouseInputModule>();
        object->add<TouchInputModule>();
    });
    for (int i = 0; i < 2; ++i) tap({50, 50});
    for (int i = 0; i < 2; ++i) click({50, 50});
    EXPECT_EQ(pressed, 4) << "the first tap after a change counts too";
}

TEST_F(EventSystemTest, HitsComeInDrawingOrder) {
    auto* back = make<Image>("back", {0, 0, 500, 500});
    auto* front = make<Image>("front", {0, 0, 500, 500});
    auto* inner = make<Image>("inner", {0, 0, 500, 500}, back->transform());
    auto names = [&](Vector2 at) {
        std::vector<Hit> hits;
        std::string all;
        events->hitAll(at, hits);
        for (const Hit& hit : hits) all += hit.object->name() + " ";
        return all;
    };
    // Hits are listed from the front. A child is drawn after its parent but before the parent's
    // next sibling, so "inner" lies between the two; setLast() takes the child along with its
    // parent.
    EXPECT_EQ(names({50, 50}), "front inner back ");
    back->transform()->setLast();
    EXPECT_EQ(names({50, 50}), "inner back front ");
    inner->setColour(Colour::clear());
    EXPECT_EQ(names({50, 50}), "inner back front ") << "what can't be seen still takes hits";
    inner->setTakesHits(false);
    front->object()->add<CanvasGroup>()->setTakesHits(false);
    EXPECT_EQ(names({50, 50}), "back ");
    back->object()->add<Mask>();
    // It is 700 wide, but the mask cuts it to its parent's 500, so x = 600 hits nothing.
    auto* outside = make<Image>("outside", {0, 0, 700, 700}, back->transform());
    EXPECT_EQ(names({50, 50}), "outside back ");
    EXPECT_EQ(names({600, 50}), "") << "clipped there";
    destroy(outside->object());
    EXPECT_EQ(names({50, 50}), "back ") << "out of the game from the call on";

    Object* over = Object::createRect("Over");
    over->add<Canvas>()->setSortOrder(5);
    make<Image>("top", {0, 0, 100, 100}, over->transform());
    EXPECT_EQ(names({50, 50}), "top back ");
    over->get<Canvas>()->setSortOrder(-5);
    EXPECT_EQ(names({50, 50}), "back top ");
}

}
