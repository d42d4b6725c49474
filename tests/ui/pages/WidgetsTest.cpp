#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "tests/engine/Page.h"
#include "ui/AntiRootScaler.h"
#include "ui/PositionCloner.h"
#include "ui/ShrinkGraphicsScaler.h"
#include "ui/UIImageEx.h"
#include "ui/controls/CountUpButton.h"
#include "ui/controls/DragMove.h"
#include "ui/controls/HoldUnlockBtn.h"
#include "ui/controls/ItemNumSlider.h"
#include "ui/controls/SelectBtnBase.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/motion/CrossFadeObj.h"
#include "ui/motion/RichLoopAnim.h"
#include "ui/motion/SimpleFadable.h"
#include "ui/pages/WindowAvoider.h"
#include "ui/text/TextTypeGlitch.h"
#include <cmath>

using namespace engine;
using namespace Common::UI;

namespace {

// Puts what a template would hold on the page, in live objects.
struct WidgetsTest : Page {
    Camera* camera = nullptr;

    void SetUp() override {
        Page::SetUp();
        camera = Object::create("Camera")->add<Camera>();
        camera->setOrthographic(true);
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        canvas->get<Canvas>()->setWorldCamera(camera);
        world.frame();
    }
    template <class T>
    T* put(const char* text) {
        World::Building building;
        Object* made = TemplateReader([](auto&, auto&) { return nullptr; },
                                      [](const std::string& place, const std::string& what) {
                                          ADD_FAILURE() << place << ": " << what;
                                      })
                           .read(TextForm::read(text).toValue(), canvas->transform());
        return made->getInChildren<T>(true);
    }
    void hold(Vector2 at, int frames) {
        finger(TouchPhase::Began, at);
        for (int i = 1; i < frames; ++i) finger(TouchPhase::Moved, at);
        finger(TouchPhase::Ended, at);
        world.frames(2);
    }
};

struct Difficulty : SelectBtnBase {
    void lamps(Sprite* on, Sprite* off) {
        onSp_ = on;
        offSp_ = off;
    }
    std::string lit() const {
        std::string all;
        for (const auto& lamp : selectLamp_) all += lamp->sprite() == onSp_.get() ? '1' : '0';
        return all;
    }
};
COMPONENT(Difficulty)

const Vector2 Middle{360, 640};

constexpr const char* Tabs = R"(
Tabs  size=(300, 60)
    @UI.UIGraphicHiddenCollider
    @UI.UIGraphicPointerInsideChecker
    @Common.UI.TabButton.Root  rootPIC_=.  elemParent_=Elems  elements_=[A, B, C]  selCursorRect_=Sel  hldCursorImg_=Hld
    Sel
    Hld
        @UI.UIImageEx
    Elems
        A
            @UI.UIImageEx
            @Common.UI.TabButton.Elem  selectedImg_=A  holdedImg_=A  tappedImg_=A  scalingRoot_=A
        B
            @UI.UIImageEx
            @Common.UI.TabButton.Elem  selectedImg_=B  holdedImg_=B  tappedImg_=B  scalingRoot_=B
        C
            @UI.UIImageEx
            @Common.UI.TabButton.Elem  selectedImg_=C  holdedImg_=C  tappedImg_=C  scalingRoot_=C
)";

constexpr const char* Counter = R"(
Counter  size=(80, 80)
    @UI.UIGraphicHiddenCollider
    @Common.UI.CountUpButton  img_=Face
    Face
        @UI.UIImageEx
)";

}

TEST_F(WidgetsTest, ATapSelectsATab) {
    auto* tabs = put<TabButton::Root>(Tabs);
    std::string told;
    tabs->onChanged = [&](int from, int to) { told += std::to_string(from) + ">" + std::to_string(to) + " "; };
    world.frames(2);
    hold(Middle + Vector2{120, 0}, 3);
    hold(Middle + Vector2{120, 0}, 3); // the same once more
    hold(Middle - Vector2{149, 0}, 3);
    hold(Middle + Vector2{0, 100}, 3); // beside the row
    EXPECT_EQ(told, "0>2 2>0 ");
    EXPECT_EQ(tabs->selectedIndex, 0);

    // Who hears of it may close the page.
    tabs->onChanged = [&](int, int) { destroyNow(tabs->object()); };
    hold(Middle, 3);
}

TEST_F(WidgetsTest, AHeldButtonCountsEverFaster) {
    auto* button = put<CountUpButton>(Counter);
    int steps = 0;
    button->onProcess = [&] { ++steps; };
    world.frames(2);
    hold(Middle, 10);
    EXPECT_EQ(steps, 1);
    hold(Middle, 60); // a second
    const int first = steps - 1;
    EXPECT_GT(first, 3);
    steps = 0;
    hold(Middle, 180);
    EXPECT_GT(steps, 60) << "50 a second in the end";
    EXPECT_LT(steps, 140);

    button->setIsInteractive(false);
    steps = 0;
    hold(Middle, 60);
    EXPECT_EQ(steps, 0);
}

TEST_F(WidgetsTest, ANumberSliderKeepsSingleStepsOfLargeNumbers) {
    auto* slider = put<ItemNumSlider>(R"(
Number  size=(400, 80)
    @Common.UI.ItemNumSlider  coreSlider_=Slider  plusBtn_=Plus  minusBtn_=Minus
    Slider  size=(200, 40)
        @Slider
    Plus  size=(80, 80)  position=(160, 0)
        @UI.UIGraphicHiddenCollider
        @Common.UI.CountUpButton  img_=PlusFace
        PlusFace
            @UI.UIImageEx
    Minus  size=(80, 80)  position=(-160, 0)
        @UI.UIGraphicHiddenCollider
        @Common.UI.CountUpButton  img_=MinusFace
        MinusFace
            @UI.UIImageEx
)");
    std::vector<int64_t> told;
    const int64_t most = 16'777'219; // its float is 16,777,220
    slider->setup(most - 1, 0, most, [&](int64_t value) { told.push_back(value); });
    world.frames(2);
    auto* core = slider->getInChildren<Slider>();
    const Vector2 plus = Middle + Vector2{160, 0}, minus = Middle - Vector2{160, 0};
    hold(plus, 3);
    hold(plus, 3); // it is the most
    hold(minus, 3);
    core->setValue(0);
    core->setValue(core->maximum());
    EXPECT_EQ(told, (std::vector<int64_t>{most, most - 1, 0, most}));

    slider->reset(99, 5, 5);
    EXPECT_EQ(slider->Value(), 5);
    EXPECT_FALSE(core->isInteractable());
    EXPECT_EQ(core->normalizedValue(), 1);
    EXPECT_EQ(told.size(), 4u) << "a reset tells nobody";
}

TEST_F(WidgetsTest, AHoldUnlocksOnce) {
    put<HoldUnlockBtn::HeaderRoot>(
        "Header  size=(10, 10)\n    @Common.UI.HoldUnlockBtn.HeaderRoot  hBodyPrefab_=Gauge\n"
        "    Gauge  active=false\n        @Animator\n        @Common.UI.HoldUnlockBtn.HeaderBody  "
        "mainAnim_=Gauge  gaugeCircle_=Ring\n        Ring\n            @Common.UI.Unit.Circle\n");
    auto* body = put<HoldUnlockBtn::Body>("Button  size=(100, 100)\n    @Image\n    @UI.UIButtonEx\n"
                                          "    @Common.UI.HoldUnlockBtn.Body  button_=.\n");
    int unlocked = 0, clicked = 0;
    body->setup([&] { ++unlocked; }, {});
    body->get<UI::UIButtonEx>()->onClick.add([&] { ++clicked; });
    world.frames(2);
    hold(Middle, 60);
    EXPECT_EQ(unlocked, 0);
    EXPECT_EQ(clicked, 1);
    hold(Middle, 200);
    EXPECT_EQ(unlocked, 1) << "holding on unlocks nothing more";
    EXPECT_EQ(clicked, 1) << "and its end is no tap";
    destroyNow(body->object());
    world.frames(3);
}

TEST_F(WidgetsTest, TextTypesItself) {
    auto* text = put<TextTypeGlitch>("T  size=(300, 40)\n    @Common.UI.TextTypeGlitch  glitchChar_=\"#\"\n");
    const std::string whole = "漢字abc";
    EXPECT_EQ(text->onPopulateText(whole), "#") << "at the start";
    world.frames(18); // half of it
    EXPECT_EQ(text->onPopulateText(whole), "漢###");
    text->play();
    world.frames(40);
    EXPECT_EQ(text->onPopulateText(whole), whole);
    text->play();
    text->stop();
    EXPECT_EQ(text->onPopulateText(whole), whole);
}

TEST_F(WidgetsTest, ADraggedThingStaysInsideAndGlidesBack) {
    auto* manager = put<DragMove::ManagerBase>(R"(
Slots  size=(400, 400)
    @Common.UI.DragMove.ManagerBase  areaView_=Area  elemList_=[Thing]
    Area  size=(300, 300)
    Thing  size=(100, 100)  position=(50, 0)
        @Image
        @Common.UI.DragMove.ElemBase
)");
    manager->setup(canvas->get<Canvas>());
    DragMove::ElemBase* thing = manager->AllElemBase().at(0);
    std::string told;
    manager->ClickCallback = [&](auto*) { told += "click "; };
    manager->DragEndCallback = [&](auto*) { told += "dropped "; };
    const auto place = [&] { return thing->transform()->localPosition().xy(); };
    const Vector2 at = Middle + Vector2{50, 0};
    world.frames(2);
    tap(at);
    finger(TouchPhase::Began, at);
    finger(TouchPhase::Moved, at + Vector2{30, 30});
    finger(TouchPhase::Moved, at + Vector2{400, 60});
    EXPECT_NEAR(place().x, 100, 0.5f) << "its edge is at the area's";
    EXPECT_NEAR(place().y, 60, 0.5f) << "under the finger that took hold of it";
    finger(TouchPhase::Ended, at + Vector2{400, 60});
    EXPECT_EQ(told, "click dropped ");
    world.frames(40);
    EXPECT_EQ(place(), Vector2(50, 0));

    finger(TouchPhase::Began, at);
    finger(TouchPhase::Moved, at + Vector2{0, 40});
    thing->letGo();
    EXPECT_EQ(told, "click dropped dropped ") << "its window closes meanwhile";
    finger(TouchPhase::Ended, at);
    EXPECT_EQ(told, "click dropped dropped ");
    world.frames(40);

    manager->DragCheckCallback = [](auto*) { return false; };
    finger(TouchPhase::Began, at);
    finger(TouchPhase::Moved, at + Vector2{60, 60});
    EXPECT_EQ(place(), Vector2(50, 0));
    finger(TouchPhase::Ended, at);
    thing->forceMovePosition({-50, 10});
    world.frame();
    EXPECT_EQ(place(), Vector2(-50, 10));
}

TEST_F(WidgetsTest, ANewCrossFadeEndsTheOneBefore) {
    auto* object = put<CrossFadeObj>("A  size=(10, 10)\n    @CanvasGroup\n    @Common.UI.CrossFadeObj\n");
    auto* group = object->get<CanvasGroup>();
    object->fade(false, false);
    world.frames(5);
    EXPECT_NEAR(group->alpha(), 0.5f, 0.11f);
    object->fade(true, false);
    EXPECT_EQ(group->alpha(), 0);
    world.frames(11);
    EXPECT_EQ(group->alpha(), 1);
    EXPECT_TRUE(group->takesHits());
}

TEST_F(WidgetsTest, AButtonGoesFromOneOptionToTheNext) {
    auto* button = put<Difficulty>(R"(
Hardness  size=(100, 100)
    @Image
    @UI.UIButtonEx
    @Difficulty  btn_=.  selectLamp_=[A, B, C]
    A
        @UI.UIImageEx  raycastTarget=false
    B
        @UI.UIImageEx  raycastTarget=false
    C
        @UI.UIImageEx  raycastTarget=false
)");
    const Ref<Sprite> on = new Sprite(Texture2D::white()), off = new Sprite(Texture2D::white());
    button->lamps(on, off);
    std::string told;
    button->setupCore(1, [&](int index) { told += std::to_string(index) + button->lit() + " "; });
    EXPECT_EQ(button->lit(), "010");
    world.frames(2);
    for (int i = 0; i < 3; ++i) hold(Middle, 3);
    EXPECT_EQ(told, "2001 0100 1010 ");
    button->setActive(false, false);
    hold(Middle, 3);
    EXPECT_EQ(told, "2001 0100 1010 ");
    EXPECT_TRUE(button->object()->isActive());
    button->setActive(false, true);
    EXPECT_FALSE(button->object()->isActive());
}

TEST_F(WidgetsTest, APanelIsPressedOnlyWhenItStandsThere) {
    auto* panel = put<SimpleFadable>(R"(
Panel  size=(400, 400)
    @Animator
    @Common.UI.SimpleFadable  mainAnim_=.  frontCG_=Front  backCG_=Back  backPIC_=Back
    Back  size=(400, 400)
        @CanvasGroup
        @UI.UIGraphicHiddenCollider
        @UI.UIGraphicPointerInsideChecker
    Front  size=(200, 200)
        @CanvasGroup
        @Image
)");
    CanvasGroup* front = panel->transform()->find("Front")->object()->get<CanvasGroup>();
    CanvasGroup* back = panel->transform()->find("Back")->object()->get<CanvasGroup>();
    int closed = 0;
    panel->setup(false, [&] { closed += panel->hide(); });
    const auto takesHits = [&] { return std::to_string(back->takesHits()) + std::to_string(front->takesHits()); };
    const auto wait = [&](int frames) {
        while (frames-- > 0) {
            world.frame();
            panel->update(1 / 60.f);
        }
    };
    EXPECT_EQ(takesHits(), "00");
    EXPECT_TRUE(panel->show());
    EXPECT_FALSE(panel->show());
    wait(28);
    EXPECT_EQ(takesHits(), "10") << "half a second long only what lies behind";
    wait(4);
    EXPECT_EQ(takesHits(), "11");

    const auto tapAt = [&](Vector2 at) {
        Input::feedFinger(0, TouchPhase::Began, at);
        wait(2);
        Input::feedFinger(0, TouchPhase::Ended, at);
        wait(2);
    };
    tapAt(Middle);
    EXPECT_EQ(closed, 0) << "on the panel itself";
    tapAt(Middle + Vector2{150, 0});
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(takesHits(), "10");
    wait(32);
    EXPECT_EQ(takesHits(), "00");
    EXPECT_FALSE(panel->hide());
}

TEST_F(WidgetsTest, WhatIsInTheWayOfWindowsGoesAside) {
    const auto before = WindowAvoider::countCustomWindow(); // was there already
    auto* avoider = put<WindowAvoider>("Marks  size=(10, 10)\n    @Common.UI.WindowAvoider\n");
    const auto isAway = [&] { return avoider->transform()->localPosition().x > 1000; };
    world.frames(5);
    EXPECT_FALSE(isAway());
    const auto window = WindowAvoider::countCustomWindow();
    world.frames(2);
    EXPECT_FALSE(isAway()) << "one that takes another's place changes nothing";
    world.frame();
    EXPECT_TRUE(isAway());
    window->Dispose();
    window->Dispose();
    world.frame();
    EXPECT_FALSE(isAway());
    before->Dispose();
    world.frames(3);
    EXPECT_TRUE(isAway()) << "fewer, too";
}

TEST_F(WidgetsTest, ThingsFollowAndShrink) {
    auto* cloner = put<PositionCloner>(R"(
Both  size=(10, 10)
    Source  size=(100, 40)  position=(30, 50)  scale=(2, 1, 1)
    Copy  scale=(0.5, 0.5, 1)
        @Common.UI.PositionCloner  targetSrc_=Source
)");
    world.frame();
    EXPECT_EQ(cloner->rectTransform()->size(), Vector2(400, 80)) << "as large as it looks";
    EXPECT_EQ(cloner->transform()->localPosition().xy(), Vector2(30, 50));

    auto* scaler = put<ShrinkGraphicsScaler>(
        "Name  size=(250, 300)\n    @Image\n    @Common.UI.ShrinkGraphicsScaler  maxHeight_=60\n");
    world.frame();
    EXPECT_EQ(scaler->transform()->localScale(), Vector3(0.4f, 1, 1));
    scaler->rectTransform()->setSizeDelta({80, 300});
    world.frame();
    EXPECT_EQ(scaler->transform()->localScale(), Vector3(1, 1, 1)) << "it never grows";

    auto* name = put<ShrinkGraphicsScaler>(R"(
Title  size=(10, 40)
    @UI.UITextEx  text="Ako"  wrap=false  forceFitRectX_=true
    @Common.UI.ShrinkGraphicsScaler
)");
    EXPECT_EQ(name->transform()->localScale().x, 1) << "it fits";
    name->get<Text>()->setText("whoever has a name as long as this");
    EXPECT_NEAR(name->transform()->localScale().x * name->get<Text>()->preferredWidth(), 100, 0.5);

    auto* length = put<AntiRootScaler>("Length  size=(10, 10)\n    @Common.UI.AntiRootScaler\n");
    world.frames(2);
    EXPECT_NEAR(length->transform()->scale().x, 1, 1e-4f) << "whatever the canvas's scale";
}

// Each display's frames are short beside a time of hours. Shorter ones show in less time what a week would do.
TEST_F(WidgetsTest, ALoopStillRunsAfterHours) {
    auto* loop = put<RichLoopAnim>(R"(
Light  size=(10, 10)
    @Common.UI.RichLoopAnim  targets_=[{trans = ., speed = 1, posAnim = {enabled = true, to = (60, 0, 0)}}]  playMode=LocalTimeLoop
)");
    Time::setTimeScale(0);
    Time::setTargetFrameRate(1); // it takes two seconds in a frame then
    world.frames(10 * 3600 / 2, 2);
    Time::setTargetFrameRate(-1);
    const float before = loop->transform()->localPosition().x;
    world.frames(100, 0.001);
    EXPECT_NEAR(std::fmod(loop->transform()->localPosition().x - before + 60, 60), 6, 0.1);
}
