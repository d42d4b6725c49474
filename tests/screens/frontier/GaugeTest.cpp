#include "engine/Animator.h"
#include "screens/frontier/AccumGauge.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"

using namespace engine;
using Pages::Frame::QuestTop::SubPages::FrontierMap::AccumGauge;

struct FrontierGauge : Page {
    AccumGauge* gauge = nullptr;
    RectTransform *main = nullptr, *add = nullptr;
    UI::UITextEx* percent = nullptr;

    void SetUp() override {
        Page::SetUp();
        gauge = widget<AccumGauge>("Gauge", {0, 0, 200, 40});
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
    world.frames(90);
    EXPECT_FLOAT_EQ(main->anchorMax().x, 0.8f);
    gauge->rise(20, {});
    EXPECT_EQ(fieldOf<Ref<UI::UITextEx>>(*gauge, "upPerLbl_")->text(), "+20%");
    world.frames(20);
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
