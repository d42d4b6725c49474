/*
 * Checks the immediate GUI, where controls exist only while a function that calls them runs. A
 * Caller passes immediateGui() on to a test's lambda, which runs several times a frame, once for
 * each event such as layout, drawing or the mouse; what must last between runs lives in the test's
 * captured variables. Tests find a control by its text in Gui::shown() and then click there.
 */
#include "engine/widgets/Gui.h"
#include "engine/Time.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct Caller : Component {
    std::function<void()> draw;
    void immediateGui() override {
        // The component exists before its function is set, and calling an empty std::function
        // would throw.
        if (draw) draw();
    }
};

struct GuiTest : Page {
    Caller* caller(std::function<void()> draw) {
        Caller* made = Object::create("Tool")->add<Caller>();
        made->draw = std::move(draw);
        world.frame(); // begins in the frame after
        return made;
    }
    Vector2 placeOf(const std::string& text) {
        for (const Gui::Shown& shown : Gui::shown()) {
            // GUI rects count y from the top, the mouse from the bottom of a screen 1280 high: a
            // centre at y = 50 is clicked at 1230.
            if (shown.text == text) return {shown.rect.centre().x, 1280 - shown.rect.centre().y};
        }
        ADD_FAILURE() << text << " isn't shown";
        return {};
    }
};

TEST_F(GuiTest, ControlsByLayoutTakeTheMouse) {
    int pressed = 0;
    bool on = false;
    float value = 0;
    std::string text = "ab";
    caller([&] {
        Gui::scaleAbout({2, 2}, {0, 0});
        Gui::beginArea({10, 10, 300, 300});
        Gui::beginRow();
        // The second button adds 10, so a total of 11 proves that each was pressed exactly once.
        if (Gui::button("one")) ++pressed;
        if (Gui::button("two")) pressed += 10;
        Gui::endRow();
        on = Gui::toggle(on, "toggle");
        value = Gui::horizontalSlider(value, 0, 10, {Gui::width(200)});
        text = Gui::textField(text, {}, 4);
        Gui::endArea();
    });
    Vector2 one = placeOf("one"), two = placeOf("two");
    EXPECT_GT(two.x - one.x, 250) << "side by side, and twice as large";
    EXPECT_EQ(one.y, two.y);
    Time::setTimeScale(0);
    click(one);
    click(two);
    EXPECT_EQ(pressed, 11) << "also at time scale 0";
    click(placeOf("toggle"));
    EXPECT_TRUE(on);
    click(placeOf("ab"));
    Input::feedKey(Key::None, true, "xyz");
    world.frame();
    EXPECT_EQ(text, "abxy") << "up to the greatest length";
}

TEST_F(GuiTest, TheLowerDepthLiesInFrontAndTakesTheEvent) {
    std::string order;
    // Name and depth are captured by value, since these parameters are gone when the returned
    // lambda runs.
    auto draw = [&](const char* name, int depth) {
        return [&order, name, depth] {
            Gui::setDepth(depth);
            if (Gui::event().kind == GuiEventKind::Draw) order += name;
            if (Gui::button({0, 0, 100, 100}, name)) order += std::string("(") + name + ")";
        };
    };
    caller(draw("a", 5));
    caller(draw("b", -5));
    caller(draw("c", 1));
    world.frame();
    order.clear();
    click({50, 1230});
    // The greatest depth is drawn first: a at 5, c at 1, b at -5. The press and the release take a
    // frame each, and in the second b answers before the drawing.
    EXPECT_EQ(order, "acb(b)acb");
}

TEST_F(GuiTest, AControlThatTheLayoutDidntSeeIsEmpty) {
    bool late = false;
    Rect rect{1, 1, 1, 1};
    caller([&] {
        Gui::label("first");
        // Adds the button only while drawing, after the layout has counted its controls. The rect
        // starts with width 1, so a 0 can only come from lastRect().
        if (Gui::event().kind == GuiEventKind::Draw && late) {
            Gui::button("late");
            rect = Gui::lastRect();
        }
    });
    late = true;
    world.frame();
    EXPECT_EQ(rect.width, 0);
}

TEST_F(GuiTest, WindowsAreDraggedAndScrollViewsScroll) {
    Rect place{100, 100, 200, 200};
    Vector2 position;
    caller([&] {
        place = Gui::window(
            3, place,
            [&](int) {
                position = Gui::beginScrollView(position);
                for (int i = 0; i < 40; ++i) Gui::label("row " + std::to_string(i));
                Gui::endScrollView();
                Gui::dragWindow();
            },
            "title");
    });
    Input::feedMouse({150, 1280 - 200});
    Input::feedWheel(-1);
    world.frame();
    EXPECT_EQ(position.y, 40);
    // This lies 10 below the window's top edge. From there the mouse goes 30 to the right and 40
    // down, and the window with it, from {100, 100} to {130, 140}.
    mouse(true, {150, 1280 - 110});
    Input::feedMouse({180, 1280 - 150});
    world.frame();
    mouse(false, {180, 1280 - 150});
    EXPECT_EQ(place.x, 130);
    EXPECT_EQ(place.y, 140);
}

TEST_F(GuiTest, ButtonsOfAWindowThatHasGoneAreNobodys) {
    Caller* window = caller([] { Gui::button("OK"); });
    destroyNow(window->object());
    ASSERT_EQ(Gui::shown().size(), 1u) << "what the last frame has shown stays listed until the next one";
    EXPECT_EQ(Gui::shown()[0].by, nullptr);
}

}
