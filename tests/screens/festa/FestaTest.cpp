/*
 * Steps a street crowd frame by frame and checks its rules after each step, then checks when a
 * festa is open and when it has ended. The crowd tests run 3600 frames of 1/60 s; mostOut caps how
 * many figures may be out, and lead() places those that are steered from outside. The period test
 * sets the server clock to moments around both limits and asks the same data each time.
 */
#include "core/time/ServerClock.h"
#include "screens/festa/Crowd.h"
#include "screens/festa/FestaTop.h"
#include <cmath>
#include <gtest/gtest.h>

using base::Value;
namespace Festa = Pages::Frame::QuestTop::SubPages::FestaTop;
using Festa::Bodies::Street::Mob::Crowd;

// Those who are led count like the others, never walk by themselves, and come only when they want to.
TEST(FestaCrowd, SomeAreLed) {
    Crowd crowd(6, 24, {{-5.5f, 0, -0.5f}, {2.5f, 1, 0.5f}}, 3, 2);
    int asked = 0;
    // Figure 0 is refused each time and figure 1 agrees. So of six figures at most five can be
    // out, although mostOut allows all six.
    crowd.onSent = [&](size_t led) { return ++asked, led == 1; };
    crowd.mostOut = 6;
    for (int frame = 0; frame < 3600; ++frame) {
        crowd.step(1 / 60.f);
        ASSERT_FALSE(crowd.figures()[0].isOut);
        if (crowd.figures()[1].isOut) crowd.lead(1, engine::Vector3(1, 0, 0.25f));
        ASSERT_LE(crowd.countOut(), 5);
    }
    EXPECT_GT(asked, 1);
    EXPECT_TRUE(crowd.figures()[1].isOut);
    EXPECT_EQ(crowd.figures()[1].pos.z, 0.25f);
    // Leading a figure to no position takes it off the street.
    crowd.lead(1, {});
    EXPECT_FALSE(crowd.figures()[1].isOut);
}

// A street of five plots, for a minute.
TEST(FestaCrowd, StaysInItsStreet) {
    const Crowd::Area area{{-5.5f, 0, -0.5f}, {2.5f, 1, 0.5f}};
    Crowd crowd(200, 24, area, 7);
    int most = 0;
    // Twenty seconds for each limit: nobody may come, then many, then fewer than may already be
    // out.
    for (int allowed : {0, 150, 40})
        for (int frame = 0; frame < 1200; ++frame) {
            const int before = crowd.countOut();
            crowd.mostOut = allowed;
            crowd.step(1 / 60.f);
            // A lowered limit sends nobody away at once. If 90 are out when it falls to 40, up to
            // 90 may remain, but the number must not grow.
            ASSERT_LE(crowd.countOut(), std::max(before, allowed));
            most = std::max(most, crowd.countOut());
            for (const Crowd::Figure& figure : crowd.figures()) {
                if (!figure.isOut) continue;
                ASSERT_TRUE(std::isfinite(figure.pos.x) && std::isfinite(figure.pos.z));
                // Along x a figure may be up to 0.1 outside the area; along z there is no such
                // margin.
                ASSERT_GE(figure.pos.x, area.min.x - 0.1f);
                ASSERT_LE(figure.pos.x, area.max.x + 0.1f);
                ASSERT_GE(figure.pos.z, area.min.z);
                ASSERT_LE(figure.pos.z, area.max.z);
                ASSERT_LT(figure.look, 24);
            }
        }
    // Without this the test would also pass on an empty street, where the checks above have
    // nothing to look at.
    EXPECT_GT(most, 5);
}

// Somebody hops among them for a minute. None of those whom she pushes rises or sinks, and no friend is there twice.
TEST(FestaCrowd, KeepsItsFeetOnTheGround) {
    Crowd crowd(60, 24, {{-1, 0, -0.5f}, {1, 1, 0.5f}}, 5, 1);
    crowd.mostOut = 60;
    crowd.known = 2;
    for (int frame = 0; frame < 3600; ++frame) {
        const float time = float(frame) / 60;
        // She sways between -1 and 1 along x and rises up to 0.1. Her height must not be passed on
        // to those she pushes, whose y has to remain exactly 0.
        crowd.lead(0, engine::Vector3(std::sin(time), 0.1f * std::abs(std::sin(9 * time)), 0));
        crowd.step(1 / 60.f);
        std::array<int, 24> worn{};
        for (const Crowd::Figure& figure : crowd.figures()) {
            // The led figure is skipped: she does leave the ground, and her look doesn't count
            // among the walkers.
            if (!figure.isOut || figure.isLed) continue;
            ASSERT_EQ(figure.pos.y, 0);
            worn[size_t(figure.look)]++;
        }
        // With known at 2, the last two of the 24 looks are the friends.
        ASSERT_LE(std::max(worn[22], worn[23]), 1);
    }
}

// Battles go on until the one time, the page until the other. Without the first, the other counts for both.
TEST(FestaPeriod, EndsInTwoSteps) {
    constexpr int64_t closes = 1'800'000'000, ends = closes + 1000;
    Festa::BackableData festa, plain, none;
    const Value record = Value::map({{"festa_id", "f"}, {"start_at", 0}, {"end_at", ends}});
    plain.fesData = WebApi::Decoder::CommonFestaType(record);
    festa.fesData = WebApi::Decoder::CommonFestaType(record.with("distribution_end_at", closes));
    none.fesData = WebApi::Decoder::CommonFestaType(record.with("festa_id", ""));
    // Both limits are exclusive: at closes itself festa is no longer open, at ends itself it has
    // ended. In between it is neither open nor ended, while plain is still open.
    const struct {
        int64_t now;
        bool isOpen, isEnd, isPlainOpen;
    } cases[] = {{closes - 1, true, false, true}, {closes, false, false, true}, {closes + 1, false, false, true},
                 {ends - 1, false, false, true},  {ends, false, true, false},   {ends + 1, false, true, false}};
    for (const auto& [now, isOpen, isEnd, isPlainOpen] : cases) {
        Timer::ServerClock::reset();
        Timer::ServerClock::update(now);
        EXPECT_EQ(festa.IsOpen(), isOpen) << now - closes;
        EXPECT_EQ(festa.IsEnd(), isEnd) << now - closes;
        EXPECT_EQ(plain.IsOpen(), isPlainOpen) << now - closes;
        EXPECT_TRUE(none.IsEnd() && !none.IsOpen());
    }
    // The clock is shared by the whole program, so the set time must not remain for later tests.
    Timer::ServerClock::reset();
}
