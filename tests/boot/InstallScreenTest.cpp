/*
 * Shows the install screen from the packaged bundle and works it with a simulated finger. One test
 * turns its pages by taps, swipes and waiting, the other watches the progress bar catch up with
 * the value it was given. Times are counted in frames, sixty to the second.
 */
#include "boot/InstallScreen.h"
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "tests/engine/Page.h"
#include "tests/tools/TestParameters.h"

using namespace engine;

namespace {

struct InstallScreenTest : Page {
    InstallScreen* screen = nullptr;

    void SetUp() override {
        Page::SetUp();
        useTestParameters();
        Resources::open(LocalServer::world() / "packaged.bundle");
        screen = instantiate(Resources::load<InstallScreen>("jp/install/InstallScreen"), canvas->transform());
        world.frames(60);
    }
    // Joins the names of the pages that are more than half opaque, so the result is one name only
    // when the others have faded.
    std::string page() { // that can be seen
        std::string names;
        for (const char* name : {"Sky", "Weapons", "Foe"})
            if (Object::find(name)->get<CanvasGroup>()->alpha() > 0.5f) names += name;
        return names;
    }
    std::string pageAfter(float seconds) {
        world.frames(int(seconds * 60));
        return page();
    }
    void swipe(float way) {
        for (int i = 0; i <= 10; i++)
            finger(i == 0 ? TouchPhase::Began : TouchPhase::Moved, {360 + way * float(i) / 10, 700});
        finger(TouchPhase::Ended, {360 + way, 700});
    }
};

}

TEST_F(InstallScreenTest, PagesTurnByFingersAndByThemselves) {
    EXPECT_EQ(page(), "") << "before the installation runs";
    screen->forceStart();
    EXPECT_EQ(pageAfter(1.5f), "Sky");
    tap({700, 700});
    // The second tap comes 18 frames, or 0.3 seconds, after the first and is ignored; otherwise
    // the page would be Foe, not Weapons.
    world.frames(18);
    tap({700, 700}); // too early
    EXPECT_EQ(pageAfter(1.5f), "Weapons");
    tap({20, 700});
    EXPECT_EQ(pageAfter(1.5f), "Sky");
    tap({20, 700});
    EXPECT_EQ(pageAfter(1.5f), "Foe") << "from the first to the last";
    swipe(-150);
    EXPECT_EQ(pageAfter(1.5f), "Foe") << "too short";
    // A swipe of 150 is ignored and one of 250 turns the page. Towards the left it goes on, here
    // from the last page round to the first.
    swipe(-250);
    EXPECT_EQ(pageAfter(1.5f), "Sky");
    swipe(250);
    EXPECT_EQ(pageAfter(1.5f), "Foe");
    EXPECT_EQ(pageAfter(17), "Sky");
}

TEST_F(InstallScreenTest, TheBarFollowsWithinMoments) {
    screen->setupFileCounter(120, 0);
    screen->Percentage(50);
    world.frames(3); // the time in which half of the way is made
    // From 0 towards 50, half of the way is 25.
    EXPECT_NEAR(screen->ShowValue(), 25, 0.1f);
    screen->Percentage(100);
    world.frames(120);
    // Halving alone would never quite arrive, so the bar has to settle on exactly 100.
    EXPECT_EQ(screen->ShowValue(), 100);
}
