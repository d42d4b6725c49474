/*
 * Lets a gauge and a flight of balls run for a number of frames and looks at where they are. The
 * fixture puts the gauge together in code and sets its fields by name, since no layout is loaded
 * that would fill them. A bar's length is read from the x of its upper anchor, so 0.8 means 80
 * percent. The balls are judged by how many trails are still active under their parent.
 */
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/TrailRenderer.h"
#include "screens/frontier/AccumGauge.h"
#include "screens/frontier/BallFx.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

using namespace engine;
using Pages::Frame::QuestTop::SubPages::FrontierMap::AccumGauge, Pages::Frame::QuestTop::SubPages::FrontierMap::BallFx;

struct FrontierGauge : Page {
    AccumGauge* gauge = nullptr;
    RectTransform *main = nullptr, *add = nullptr;
    UI::UITextEx* percent = nullptr;

    void SetUp() override {
        Page::SetUp();
        gauge = widget<AccumGauge>("Gauge", {0, 0, 200, 40});
        // The field's name also serves as the object's name. A field that is renamed in AccumGauge
        // has to be renamed in these strings too.
        const auto bar = [this](const char* field) {
            auto* rect = make<Image>(field, {0, 0, 100, 10}, gauge->transform())->rectTransform();
            fieldOf<Ref<RectTransform>>(*gauge, field) = rect;
            return rect;
        };
        const auto label = [this](const char* field) {
            auto* text = make<UI::UITextEx>(field, {0, 0, 100, 20}, gauge->transform());
            fieldOf<Ref<UI::UITextEx>>(*gauge, field) = text;
            return text;
        };
        main = bar("gaugeMain_");
        add = bar("gaugeAdd_");
        percent = label("perLbl_");
        label("upPerLbl_");
        fieldOf<Ref<Animator>>(*gauge, "anim_") = gauge->object()->add<Animator>();
        fieldOf<Ref<UI::UIButtonEx>>(*gauge, "helpBtn_") = widget<UI::UIButtonEx>("Help", {0, 0, 10, 10});
    }
};

// The bright bar runs ahead, the other one follows when it has arrived.
TEST_F(FrontierGauge, RisesInTwoSteps) {
    gauge->refresh(80, 100);
    // refresh() moves the bar over time as well, so it must come to rest before rise() is tried.
    world.frames(90);
    EXPECT_FLOAT_EQ(main->anchorMax().x, 0.8f);
    gauge->rise(20, {});
    EXPECT_EQ(fieldOf<Ref<UI::UITextEx>>(*gauge, "upPerLbl_")->text(), "+20%");
    world.frames(20);
    // After 20 frames the added part is under way from 0.8 to 1 while the main bar hasn't moved;
    // 60 frames later both steps are over.
    EXPECT_FLOAT_EQ(main->anchorMax().x, 0.8f);
    EXPECT_GT(add->anchorMax().x, 0.85f);
    world.frames(60);
    EXPECT_FLOAT_EQ(main->anchorMax().x, 1);
    EXPECT_EQ(percent->text(), "100%");
}

// Neither nothing nor all of it is told before it is so.
TEST_F(FrontierGauge, TellsItsShare) {
    const struct {
        int64_t points, needed;
        const char* text;
    } cases[] = {{0, 1000, "0%"},    {1, 1000, "1%"},      {125, 1000, "12%"},
                 {996, 1000, "99%"}, {1000, 1000, "100%"}, {1200, 1000, "100%"}};
    for (const auto& [points, needed, text] : cases) {
        gauge->refresh(points, needed);
        world.frames(90);
        EXPECT_EQ(percent->text(), text) << points;
        EXPECT_LE(main->anchorMax().x, 1);
    }
}

// The first one is there after 1.1 s, the last one after 1.4 s. A single one is the last one.
TEST(FrontierBalls, ArriveOneAfterTheOther) {
    World world;
    auto* balls = Object::create("Balls")->add<BallFx>();
    auto* lens = Object::create("Lens", balls->transform())->add<Camera>();
    auto* eye = Object::create("Eye")->add<Camera>();
    // The template stands outside the parent of the balls, so flying() doesn't count it.
    Ref<TrailRenderer> ball = Object::create("Ball")->add<TrailRenderer>();
    auto* capture = Object::create("Capture", balls->transform())->add<ParticleSystem>();
    fieldOf<Ref<Camera>>(*balls, "cam_") = lens;
    fieldOf<Ref<TrailRenderer>>(*balls, "ballTemplate_") = ball;
    fieldOf<Ref<ParticleSystem>>(*balls, "captureFx_") = capture;
    capture->stop();
    capture->clear();
    const auto flying = [&] { return int(balls->object()->getAllInChildren<TrailRenderer>(false).size()); };
    const struct {
        int count, frames, left;
    } cases[] = {{3, 60, 3}, {3, 72, 2}, {3, 80, 1}, {3, 90, 0}, {1, 80, 1}, {1, 90, 0}, {5, 60, 5}};
    for (const auto& [count, frames, left] : cases) {
        balls->show(count, *eye, {0, 0, 20}, [] { return Vector2(600, 1100); });
        EXPECT_TRUE(lens->isEnabled());
        world.frames(frames);
        EXPECT_EQ(flying(), left) << count << " after " << frames;
    }
    // The camera passed to show() goes away in mid-flight. The balls must then vanish within two
    // frames, long before they would have arrived.
    destroy(eye->object()); // the map has gone
    world.frames(2);
    EXPECT_EQ(flying(), 0);
}
