/*
 * Drives a cyclic picker wheel, a slice switch, a text belt and a scaling helper in a simulated
 * page. The fixture hangs the canvas on an orthographic camera and offers helpers that build a
 * wheel of numbered entries and make swipes. The widgets are put together in code, so fieldOf
 * fills the fields that their classes do not open. The tests then compare the current entry, the
 * logged callbacks or the layout.
 */
#include "engine/drawing/Camera.h"
#include "engine/widgets/Text.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/SizeKeepingScalers.h"
#include "ui/UIImageEx.h"
#include "ui/controls/CylindricalPicker.h"
#include "ui/controls/SliceSwitch.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/BeltTelop.h"
#include "ui/text/UITextEx.h"

using namespace engine;
namespace Picker = Sub::UI::CylindricalPicker;
namespace Slices = Sub::UI::SliceSwitch;

namespace {

struct Day {
    int number;
};
class DayElem : public Picker::ElementBase<Day> {};
struct DayPicker : Picker::HolderBase<Day> {
    DayElem* original = nullptr;
    // Logs the callbacks in order: a tap adds "!", a focus change the number of the entry that was
    // entered. "!4" thus means that the tap was told before the change.
    std::string said;
    Picker::ElemBaseInnerTrick* ElemTemplate() const override { return original; }
    float ElemHeight() const override { return 100; }
    void onFocusChanged(const Info&, const Info& entered) override { said += std::to_string(entered->number); }
    void onTapped(const Info&) override { said += "!"; }
};

struct Pickers : Page {
    Ref<Object> original;
    void SetUp() override {
        Page::SetUp();
        Camera* camera = Object::create("Camera")->add<Camera>();
        camera->setOrthographic(true);
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        canvas->get<Canvas>()->setWorldCamera(camera);
    }
    void TearDown() override {
        // The template has no parent, so it is destroyed by hand before the base class takes the
        // page down.
        if (original) destroyNow(original);
        Page::TearDown();
    }
    DayPicker* days(int count) {
        {
            World::MakingTemplates making;
            original = Object::createRect("Day");
            original->add<DayElem>();
        }
        auto* picker = widget<DayPicker>("Wheel", {100, 340, 520, 600}); // its middle is at 640
        picker->original = original->get<DayElem>();
        fieldOf<Ref<UI::UIGraphicPointerInsideChecker>>(*picker, "controlArea_") =
            picker->object()->add<UI::UIGraphicPointerInsideChecker>();
        std::vector<DayPicker::Info> all;
        for (int i = 0; i < count; i++) all.push_back(std::make_shared<Day>(Day{i}));
        // The wheel starts on entry 0. This needs a count of at least 1, as front() of an empty
        // vector is undefined.
        picker->reset(all, all.front());
        world.frame();
        return picker;
    }
    void swipe(Vector2 from, Vector2 step, int frames) {
        finger(TouchPhase::Began, from);
        for (int i = 1; i <= frames; i++) finger(TouchPhase::Moved, from + step * float(i));
        finger(TouchPhase::Ended, from + step * float(frames));
    }
};

}

TEST_F(Pickers, AWheelGoesRoundAndRestsOnAnEntry) {
    DayPicker* picker = days(5);
    // This new Day has number 0, just like the first entry, and is still refused: entries are
    // known by their pointer, not by their content.
    EXPECT_THROW(picker->resetSelection(std::make_shared<Day>()), std::invalid_argument);
    // The wheel's middle is at 640, so 760 and 520 lie 120 above and below it, on the neighbours
    // of the current entry.
    tap({360, 760});
    world.frames(30);
    EXPECT_EQ(picker->Current()->number, 4) << "above the first one stands the last";
    tap({360, 520});
    world.frames(30);
    EXPECT_EQ(picker->Current()->number, 0);
    EXPECT_EQ(picker->said, "!4!0");

    // 45 steps of 3 make 135, which is 1.35 entries of height 100; the wheel then settles on the
    // whole entry 1.
    swipe({360, 600}, {0, 3}, 45); // slowly, by a bit more than one
    world.frames(30);
    EXPECT_EQ(picker->Current()->number, 1);
    EXPECT_EQ(picker->CurrentState(), DayPicker::State::Idle);

    picker->said.clear();
    swipe({360, 500}, {0, 40}, 5); // a flick
    world.frames(5);
    EXPECT_EQ(picker->CurrentState(), DayPicker::State::FreeSliding);
    world.frames(300);
    EXPECT_EQ(picker->CurrentState(), DayPicker::State::Idle);
    // Each focus change adds one digit here, so with five entries a sixth digit means that the
    // wheel has begun a second round.
    EXPECT_GT(picker->said.size(), 5u) << "more than once round";
}

TEST_F(Pickers, ASliceSwitchTakesTheSlotUnderTheLiftedFinger) {
    auto* control = widget<Slices::Simple>("Switch", {100, 600, 500, 80});
    control->object()->add<UI::UIGraphicPointerInsideChecker>();
    auto* slot = widget<UI::UIGraphicPointerInsideChecker>("Slot", {0, 0, 100, 80}, control->transform());
    // The switch gets its parts here, before setup() fills it with labels.
    auto& parts = fieldOf<Slices::ElemInfo>(*control, "elemInfo_");
    parts.singlePIC = slot;
    parts.canvasGroup = slot->object()->add<CanvasGroup>();
    parts.label = make<UI::UITextEx>("Label", {0, 0, 100, 80}, slot->transform());
    parts.bg = make<UI::UIImageEx>("Back", {0, 0, 100, 80}, slot->transform());
    int changes = 0;
    control->onChanged = [&] { changes++; };
    control->setup({"off", "low", "mid", "high"}, 2);
    EXPECT_EQ(control->Current(), 2);
    world.frames(30);

    const Vector2 middle{350, 640};
    const auto slideTo = [&](Vector2 at) {
        finger(TouchPhase::Began, middle);
        world.frames(3);
        finger(TouchPhase::Moved, at);
        finger(TouchPhase::Ended, at);
        world.frames(30);
        return control->Current();
    };
    EXPECT_EQ(slideTo({150, 640}), 0) << "the leftmost of five slots";
    EXPECT_EQ(slideTo({550, 640}), 3);
    EXPECT_EQ(slideTo({550, 900}), 3) << "far above the switch nothing counts";
    EXPECT_EQ(slideTo(middle), 3) << "that is what it shows";
    // The two changes are 2 to 0 and 0 to 3. Choosing 2 in setup(), lifting far above and lifting
    // on the middle do not call onChanged.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(control->transform()->parent(), canvas->transform());
}

TEST_F(Pickers, ABeltShowsTheLastOfItsTexts) {
    Object* belt = Object::createRect("Belt", canvas->transform());
    auto* back = make<Image>("Back", {0, 0, 400, 50}, belt->transform());
    auto* text = make<Text>("Text", {0, 0, 400, 50}, belt->transform());
    // The belt is off while the component is added and comes on once both fields are set, so it
    // never runs without them.
    belt->setActive(false);
    auto* telop = belt->add<Sub::UI::BeltTelop>();
    fieldOf<Ref<Image>>(*telop, "bg_") = back;
    fieldOf<Ref<Text>>(*telop, "text_") = text;
    belt->setActive(true);
    EXPECT_FALSE(back->object()->isActive());
    telop->showText("one");
    world.frames(20);
    EXPECT_EQ(text->text(), "one");
    telop->showText("two");
    world.frames(2);
    EXPECT_EQ(text->text(), "one") << "it still slides out";
    // This arrives while "one" is still sliding out, and takes the place of the waiting "two".
    telop->showText("three");
    world.frames(30);
    EXPECT_EQ(text->text(), "three");
    telop->setVisible(false);
    world.frames(20);
    EXPECT_FALSE(back->object()->isActive());
}

TEST_F(Pickers, ScalersKeepTheOutline) {
    auto* image = make<Image>("Image", {0, 0, 200, 100});
    RectTransform& rect = *image->object()->rect();
    Sub::UI::UIKeepSizeScaler::scale(rect, 2);
    // The size is divided by the scale: 200 by 100 at scale 2 becomes 100 by 50, which still
    // covers 200 by 100.
    EXPECT_EQ(rect.size(), Vector2(100, 50));
    EXPECT_EQ(rect.localScale(), Vector3(2, 2, 2));
    rect.stretch();
    rect.setLocalScale({1, 1, 1});
    const Vector2 before = rect.size();
    Sub::UI::UIKeepSizeScaler::scale(rect, -0.5f);
    // A negative scale mirrors, but the size is divided by its absolute value: 1 / 0.5 gives twice
    // the size, not a negative one.
    EXPECT_EQ(rect.size(), before * 2) << "between two anchors, too";
    EXPECT_EQ(rect.localScale().x, -0.5f);
}
