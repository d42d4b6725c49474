/*
 * Runs a result gauge from one fill level to another and checks the turns it reports, the single
 * end call, the final bar and the number beside it. Bar wires a gauge to a real bar and number and
 * counts the callbacks. Each case is played twice, once to its natural end and once cut short, and
 * both must come out alike.
 */
#include "screens/result/Gauge.h"
#include "engine/World.h"
#include "tests/FieldOf.h"
#include "ui/GaugeBar.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include <gtest/gtest.h>

using Pages::Frame::StageResult::SubPages::Gauge;

namespace {

struct Bar {
    // Members are built in this order: the world stands before the objects, and bar needs gauge to
    // be there already.
    engine::World world;
    Gauge* gauge = engine::Object::createRect("Gauge")->add<Gauge>();
    UI::GaugeBar* bar = UI::GaugeBar::create(gauge->object()->rect(), nullptr, 100, 0, true);
    UI::NumericText::CountUpFx* number = nullptr;
    int turns = 0, ends = 0;

    Bar() {
        engine::Object* object = engine::Object::createRect("Number", gauge->transform());
        object->add<UI::NumericText::Root>();
        number = object->add<UI::NumericText::CountUpFx>();
        fieldOf<engine::Ref<UI::GaugeBar>>(*gauge, "gauge_") = bar;
        fieldOf<engine::Ref<UI::NumericText::CountUpFx>>(*gauge, "label_") = number;
    }
    void setup(float src, float dst, int64_t add, bool isRepeat) {
        // The callbacks hold this, so a Bar has to stay where it was built as long as its gauge
        // can call back.
        gauge->setup({.src = src,
                      .dst = dst,
                      .add = add,
                      .isRepeat = isRepeat,
                      .onGaugeMax = [this](int times) { turns += times; },
                      .onEnd = [this] { ends++; }});
    }
};

}

TEST(ResultGauge, TurnsOverForEachLevelHoweverItEnds) {
    const struct {
        const char* what;
        float src, dst;
        int64_t add;
        bool isRepeat;
        int turns;
        float end;
    } ways[] = {{"two levels and a half", 0.3f, 2.5f, 200, true, 2, 0.5f},
                {"ends as a level begins", 0.4f, 2, 130, true, 2, 0},
                {"stays within the level", 0.2f, 0.7f, 40, true, 0, 0.7f},
                {"a purse that is more than full", 0.5f, 1.4f, 900, false, 1, 1}};
    // From 0.3 to 2.5 the bar passes full at 1 and 2, so two turns and 0.5 remain. Without
    // isRepeat it stops at 1 instead of starting over.
    for (const auto& way : ways)
        for (const bool isForced : {false, true}) {
            SCOPED_TRACE(std::string(way.what) + (isForced ? ", at once" : ""));
            Bar it;
            it.setup(way.src, way.dst, way.add, way.isRepeat);
            it.gauge->countUp(1.5f);
            it.world.frames(isForced ? 3 : 100);
            // The turns not yet made have to be reported here as well, or the total would fall
            // short.
            if (isForced) it.gauge->forceEnd();
            EXPECT_TRUE(it.gauge->IsEnd());
            EXPECT_EQ(it.turns, way.turns);
            EXPECT_EQ(it.ends, 1);
            EXPECT_NEAR(it.bar->Value(), way.end, 0.001f);
            // The number may finish later than the bar, but after forceEnd it must be there at
            // once.
            if (!isForced) it.world.frames(60);
            EXPECT_EQ(it.number->CurrentValue(), way.add);
        }
}

TEST(ResultGauge, EndsAtOnceWhereNothingCame) {
    Bar it;
    it.setup(0.3f, 0.3f, 0, true);
    // No frame is run, so countUp itself has to call onEnd.
    it.gauge->countUp(1.5f);
    EXPECT_TRUE(it.gauge->IsEnd());
    EXPECT_EQ(it.ends, 1);
}
