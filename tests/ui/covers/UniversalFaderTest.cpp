/*
 * Checks how full-screen fades cover and uncover a page, when they call back and how long they
 * block input. The fixture builds one fader on a raw image and logs callbacks by name. Later tests
 * lend this fader to the shared TransitionFade and Tips objects, to see how page changes, a
 * loading cover and tips get along. Frames are run by hand, so a check can fall in the middle of a
 * fade.
 */
#include "ui/covers/UniversalFader.h"
#include "engine/widgets/Image.h"
#include "tests/engine/Page.h"
#include "tests/tables/GameTables.h"

using namespace Common::UniversalFader;

namespace {

struct UniversalFaderTest : Page {
    UniversalFader* fader = nullptr;
    std::vector<std::string> calls;

    void SetUp() override {
        Page::SetUp();
        auto* image = make<engine::RawImage>("fader", {0, 0, 720, 1280});
        image->object()->add<UniversalFadeGraphicCtrl>();
        fader = image->object()->add<UniversalFader>();
        world.frame();
    }
    auto say(const char* what) {
        return [this, what] { calls.push_back(what); };
    }
    using Calls = std::vector<std::string>;
};

}

TEST_F(UniversalFaderTest, HoldsAllInputFromTheCoverToTheEndOfTheUncover) {
    EXPECT_FALSE(fader->get<engine::RawImage>()->isEnabled());
    fader->play(true, say("covered"), true);
    EXPECT_TRUE(events->isBlocked());
    world.frames(10);
    EXPECT_TRUE(calls.empty());
    world.frames(20);
    EXPECT_EQ(calls, Calls{"covered"});
    // Cutoff 0 is the covered end and 1 the open one, where the image is switched off as well.
    EXPECT_EQ(fader->Ctrl()->Cutoff(), 0);
    EXPECT_TRUE(events->isBlocked()) << "as long as it covers";
    fader->play(false, say("open"), true);
    world.frames(30);
    EXPECT_EQ(calls, (Calls{"covered", "open"}));
    EXPECT_EQ(fader->Ctrl()->Cutoff(), 1);
    EXPECT_FALSE(events->isBlocked());
    EXPECT_FALSE(fader->get<engine::RawImage>()->isEnabled());
}

TEST_F(UniversalFaderTest, ANewFadeTakesOverAndDropsTheOldCallback) {
    fader->play(true, say("first"), true);
    world.frames(8);
    float before = fader->Ctrl()->Cutoff();
    EXPECT_GT(before, 0);
    // The first fade is cut short after 8 frames. The new one starts from the cutoff reached by
    // then, and "first" is never logged.
    fader->play(false, say("second"), true);
    world.frame();
    EXPECT_NEAR(fader->Ctrl()->Cutoff(), before, 0.3f) << "goes on from what is drawn";
    world.frames(40);
    EXPECT_EQ(calls, Calls{"second"});
    // The fader is already open, so the callback comes from within play(), without a frame. The
    // stop() below finds no fade running and does not call its callback.
    fader->play(0, -5, say("there already"), true, true);
    EXPECT_EQ(calls.back(), "there already");
    EXPECT_FALSE(events->isBlocked());
    fader->stop(say("nothing ran"));
    EXPECT_EQ(calls.back(), "there already");
}

TEST_F(UniversalFaderTest, WhatLoadsWhileThePlayerLeavesDoesNotHoldHerBack) {
    auto& ways = TransitionFade::Instance();
    // The shared object outlives the test, so its former fader is kept here and put back at the
    // end.
    UniversalFader* before = ways.Fader();
    ways.setup(fader);
    ways.fadeOut(0, 0, say("left"));
    world.frames(5);
    // After 5 frames the cover is still closing. A request to open in that time is not kept for
    // later: the cutoff still reaches 0 and stays there until the next request.
    TransitionFade::openUnivFade(); // of a sub page that arrives now
    world.frames(30);
    EXPECT_EQ(calls, Calls{"left"});
    EXPECT_EQ(fader->Ctrl()->Cutoff(), 0);
    TransitionFade::openUnivFade(); // of the page that she goes to
    world.frames(30);
    EXPECT_EQ(fader->Ctrl()->Cutoff(), 1);
    ways.setup(before);
}

TEST_F(UniversalFaderTest, WhatHidesLoadingIsNeverSeenOverATip) {
    UniversalFader* before = Tips::Instance().Fader();
    Tips::Instance().setup(fader);
    auto* cover = make<engine::Image>("cover", {0, 0, 720, 1280});
    cover->object()->setActive(false);
    cover->object()->addComponent(*engine::ClassInfo::find("Common.LoadingCover"));
    cover->object()->setActive(true);
    EXPECT_TRUE(cover->isEnabled());
    cover->object()->setActive(false);
    fader->play(1, 0, nullptr, true, true);
    // No frame runs between this and the check, so the cover has to look for a tip while it is
    // being switched on.
    cover->object()->setActive(true);
    EXPECT_FALSE(cover->isEnabled()) << "nor in its first frame";
    Tips::Instance().setup(before);
}

TEST_F(UniversalFaderTest, ATipBetweenPagesComesOnlyWhereThereIsTimeToReadIt) {
    GameTables tables;
    struct Layer : UniversalFadeGraphicCtrl {
        // Counts the calls of row(), which is const, hence mutable. 0 means that no tip was asked
        // for, 1 that it was asked for once.
        mutable int drawn = 0;
        Row row(uint32_t) const override { return ++drawn, Row(); }
    };
    auto* image = make<engine::RawImage>("tips", {0, 0, 720, 1280});
    auto* layer = image->object()->add<Layer>();
    auto* tips = image->object()->add<UniversalFader>();
    world.frame();
    auto& ways = TransitionFade::Instance();
    UniversalFader *before = ways.Fader(), *tipsBefore = Tips::Instance().Fader();
    ways.setup(fader);
    Tips::Instance().setup(tips);
    ways.fadeOut(0, 1, say("a page that is there at once"));
    world.frames(45);
    EXPECT_EQ(calls.size(), 1);
    // Uncovering after 45 frames comes too early for a tip, so the count stays 0. The second
    // fade-out is left covered for 90 frames, and one tip is drawn.
    ways.fadeIn();
    world.frames(90);
    EXPECT_EQ(layer->drawn, 0);
    EXPECT_TRUE(Tips::Instance().IsUniversalFadeCtrlSetupFinish());
    ways.fadeOut(0, 1, say("one that loads"));
    world.frames(90);
    EXPECT_EQ(layer->drawn, 1);
    ways.setup(before);
    Tips::Instance().setup(tipsBefore);
}
