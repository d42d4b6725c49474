/*
 * Checks buttons, sliders, input fields and scroll views by feeding them touches, mouse and keys,
 * and by calling their setters. Results are read from the widgets, from listeners that count or
 * collect what they are told, or from Watched, which writes down each change of state instead of
 * showing it. Several tests act on a widget from inside its own listener, which is where the order
 * of steps matters most.
 */
#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollRect.h"
#include "engine/widgets/Text.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct Watched : Button {
    std::string states;
    void transition(State state, bool instant) override {
        // The state's number picks the letter, so the string must follow the order of the
        // enumerators. An instant change gets a "!": number 3 without a fade reads "D! ", with one
        // "D ".
        states += "NHPD"[int(state)] + std::string(instant ? "! " : " ");
    }
};

struct SelectableTest : Page {};

TEST_F(SelectableTest, StatesOfAPress) {
    auto* button = widget<Watched>("button", {0, 0, 100, 100});
    EXPECT_EQ(std::exchange(button->states, {}), "N! ");
    finger(TouchPhase::Began, {50, 50});
    EXPECT_TRUE(button->isPressed());
    finger(TouchPhase::Moved, {300, 50});
    EXPECT_FALSE(button->isPressed()) << "down, but not inside";
    finger(TouchPhase::Moved, {50, 50});
    EXPECT_TRUE(button->isPressed());
    button->states.clear();
    // Both switches change the state instantly and forget the press, although the finger stays
    // down; its release then clicks nothing.
    button->setEnabled(false);
    button->setEnabled(true);
    EXPECT_EQ(button->states, "N! N! ");
    int clicks = 0;
    button->onClick.add([&] { ++clicks; });
    finger(TouchPhase::Ended, {50, 50});
    EXPECT_EQ(clicks, 0) << "switching it off and on dropped the press";
}

TEST_F(SelectableTest, ColoursFadeExceptWhenSwitchedOnAndOff) {
    auto* button = widget<Button>("button", {0, 0, 100, 100});
    Selectable::Colours colours;
    colours.pressed = {0, 0, 0, 1};
    button->setColours(colours);
    auto red = [&] { return button->get<Image>()->canvasRenderer()->colour().r; };
    finger(TouchPhase::Began, {50, 50});
    // After one frame the fade towards black is still under way; six more frames finish it.
    EXPECT_GT(red(), 0.5f);
    for (int i = 0; i < 6; ++i) world.frame();
    EXPECT_EQ(red(), 0);
    // Switching off sets the colour at once, with no frame in between. The frames after it show
    // that no fade is left running.
    button->setEnabled(false);
    EXPECT_EQ(red(), 1);
    for (int i = 0; i < 6; ++i) world.frame();
    EXPECT_EQ(red(), 1);
}

TEST_F(SelectableTest, GroupsAboveMustConsent) {
    auto* panel = make<Image>("panel", {0, 0, 300, 300});
    auto* group = panel->object()->add<CanvasGroup>();
    auto* button = widget<Watched>("button", {0, 0, 100, 100}, panel->transform());
    int clicks = 0;
    button->onClick.add([&] { ++clicks; });
    button->states.clear();
    // The group tells the buttons below it at once, and the missing "!" shows that this change
    // fades.
    group->setInteractable(false);
    EXPECT_EQ(button->states, "D ");
    tap({50, 50});
    EXPECT_EQ(clicks, 0);
    group->setInteractable(true);
    tap({50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(SelectableTest, ListenersMayRemoveThemselvesOrDestroyTheWidget) {
    auto* button = widget<Button>("button", {0, 0, 100, 100});
    std::string order;
    int first = 0;
    // The listener needs its own number, which add() returns only afterwards. It captures the
    // variable by reference and reads it when called.
    first = button->onClick.add([&] {
        order += "a";
        button->onClick.remove(first);
    });
    button->onClick.addKept([&] { order += "b"; });
    // The first press gives "ab", since b is still called though a removes itself during the
    // round; the second adds only "b".
    button->press();
    button->press();
    EXPECT_EQ(order, "abb");
    button->onClick.removeAll();
    button->press();
    EXPECT_EQ(order, "abbb") << "those of the template stay";
    Ref<Button> gone = button;
    // The button is gone before its press has returned. The Ref notices that and turns false,
    // where the bare pointer would dangle.
    button->onClick.add([&] { destroyNow(gone->object()); });
    tap({50, 50});
    EXPECT_FALSE(gone);
    EXPECT_EQ(order, "abbbb");
}

TEST_F(SelectableTest, SliderClampsFirstAndTellsOfCodeToo) {
    auto* slider = widget<Slider>("slider", {0, 0, 200, 20});
    std::vector<float> told;
    slider->setRange(0, 10);
    slider->onChanged.add([&](float v) {
        // Noted before the value is set again, since setValue() calls this listener anew from
        // within: 99 is clamped to 10 and told, then 5 is told, and 5 > 5 ends it.
        told.push_back(v);
        if (v > 5) slider->setValue(5); // a listener may set it again
    });
    slider->setValue(99);
    EXPECT_EQ(slider->value(), 5);
    EXPECT_EQ(told, (std::vector<float>{10, 5}));
    // A range without width: a tap has no share of it to work out and must leave the value at 3.
    slider->setRange(3, 3);
    EXPECT_EQ(slider->value(), 3);
    tap({150, 10});
    EXPECT_EQ(slider->value(), 3);
}

TEST_F(SelectableTest, FieldIsTypedInto) {
    auto* field = widget<InputField>("field", {0, 0, 300, 50});
    auto* text = make<Text>("text", {0, 0, 300, 50}, field->transform());
    field->setTextComponent(text);
    std::vector<std::string> told;
    field->onChanged.add([&](const std::string& t) {
        told.push_back(t);
        // Setting the text from within tells nobody, so this can't call itself: "abc<b>" is told
        // once and then cut to "abc<".
        if (t.size() > 4) field->setText(t.substr(0, 4));
    });
    field->setText("ab");
    EXPECT_TRUE(told.empty()) << "only the player's edits are told";
    click({280, 25}); // the mouse clears the selection after the release, and the field takes the focus after that
    EXPECT_TRUE(field->isFocused());
    for (const char* typed : {"c", "<b>"}) {
        Input::feedKey(Key::None, true, typed);
        world.frame();
    }
    EXPECT_EQ(told, (std::vector<std::string>{"abc", "abc<b>"}));
    EXPECT_EQ(field->text(), "abc<");
    EXPECT_EQ(text->text(), "abc<");
    Input::feedKey(Key::Backspace, true);
    world.frame();
    EXPECT_EQ(field->text(), "abc");
    click({600, 900});
    EXPECT_FALSE(field->isFocused());
}

TEST_F(SelectableTest, ReturnLeadsThroughAForm) {
    auto* form = make<Image>("form", {0, 0, 300, 300});
    InputField* fields[3];
    for (int i = 0; i < 3; ++i) {
        fields[i] = widget<InputField>("field", {0, float(i) * 100, 300, 50}, form->transform());
        fields[i]->setText(i == 1 ? "" : "old");
    }
    const auto press = [&] {
        Input::feedKey(Key::Return, true);
        world.frame(); // which ends the field
        const bool isLedOn = InputField::activateNextIn(*form->object());
        world.frames(2);
        // A second down without an up between is a repeat. It must not end the field that has just
        // taken the focus.
        Input::feedKey(Key::Return, true); // held a little longer, it repeats
        Input::feedKey(Key::Return, false);
        world.frames(2);
        return isLedOn;
    };
    const auto type = [&](const char* text) {
        Input::feedKey(Key::None, true, text);
        world.frame();
    };
    // Nobody has the focus yet, so the first empty field is chosen, past the filled one before it.
    EXPECT_TRUE(press());
    EXPECT_TRUE(fields[1]->isFocused()) << "it is still empty";
    type("b");
    EXPECT_TRUE(press());
    EXPECT_TRUE(fields[2]->isFocused()) << "it follows";
    // Moving on selects the text that is there, so "c" replaces "old" and the form ends as "old",
    // "b", "c".
    type("c");
    EXPECT_FALSE(press()) << "it was the last one";
    EXPECT_EQ(fields[0]->text() + fields[1]->text() + fields[2]->text(), "oldbc");
    EXPECT_FALSE(press()) << "nobody writes";
}

TEST_F(SelectableTest, ScrollRectStaysInItsRange) {
    struct {
        ScrollRect::MovementType type;
        float whileDragged, afterwards;
    } cases[] = {{ScrollRect::MovementType::Unrestricted, 150, 150},
                 {ScrollRect::MovementType::Clamped, 0, 0},
                 {ScrollRect::MovementType::Elastic, 43.6f, 0}};
    for (auto& c : cases) {
        auto* scroll = widget<ScrollRect>("scroll", {0, 0, 200, 200});
        Object* content = Object::createRect("content", scroll->transform());
        // Anchored and pivoted at the top edge and as wide as the view: position 0 shows the top,
        // and a content dragged down has a negative y, hence the minus signs below.
        content->rect()->setAnchors({0, 1}, {1, 1});
        content->rect()->setPivot({0.5f, 1});
        content->rect()->setSizeDelta({0, 600});
        content->rect()->setAnchoredPosition({0, 0});
        scroll->setContent(content->rect());
        scroll->setMovementType(c.type);
        EXPECT_TRUE(scroll->isHigherThanView());
        EXPECT_FALSE(scroll->isWiderThanView());
        EXPECT_FLOAT_EQ(scroll->position().y, 1);
        finger(TouchPhase::Began, {100, 180});
        finger(TouchPhase::Moved, {100, 170}); // here the drag begins
        // The finger goes 150 down from where the drag began. The content follows fully, not at
        // all, or only in part, depending on the type.
        finger(TouchPhase::Moved, {100, 20});
        EXPECT_NEAR(-content->rect()->anchoredPosition().y, c.whileDragged, 20) << int(c.type);
        // Takes away the speed, and the resting finger builds up none, so that the content doesn't
        // glide on after the release. The 120 frames leave the elastic one time to return.
        scroll->stopMovement();
        for (int i = 0; i < 5; ++i) finger(TouchPhase::Stationary, {100, 20});
        finger(TouchPhase::Ended, {100, 20});
        world.frames(120);
        EXPECT_NEAR(-content->rect()->anchoredPosition().y, c.afterwards, 20) << int(c.type);
        scroll->setVerticalPosition(0);
        // The bottom is reached at 600 - 200 = 400. The wheel then pushes further, which only the
        // unrestricted type allows.
        EXPECT_FLOAT_EQ(content->rect()->anchoredPosition().y, 400);
        Input::feedMouse({100, 100});
        Input::feedWheel(-20);
        world.frame();
        EXPECT_EQ(content->rect()->anchoredPosition().y > 400, c.type == ScrollRect::MovementType::Unrestricted);
        // The next case puts its widget in the same place, so this one has to go at once.
        destroyNow(scroll->object());
    }
}

}
