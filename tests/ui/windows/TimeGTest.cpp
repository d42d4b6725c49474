/*
 * Checks when an offer begins and ends, mostly against a server clock set to a fixed second. The
 * clock is shared, so Offers resets it before and after its tests. The checkers are asked
 * directly, a label is kept up to date through ExpireLabelUpdater, and a dialog is opened in a
 * page world and closed with Escape. Texts are compared by their keys.
 */
#include "ui/windows/TimeG.h"
#include "assets/SceneResources.h"
#include "core/time/ServerClock.h"
#include "engine/World.h"
#include "engine/widgets/Text.h"
#include "launcher/LocalServer.h"
#include "tests/tools/TestParameters.h"
#include "tests/ui/pages/PageWorld.h"
#include "ui/windows/SimpleWindow.h"
#include <gmock/gmock.h>

using namespace Common::TimeG;
using testing::StartsWith;

namespace {
struct Offers : testing::Test {
    Offers() {
        useTestParameters();
        Timer::ServerClock::reset();
        Timer::ServerClock::update(now);
    }
    ~Offers() override { Timer::ServerClock::reset(); }
    const int64_t now = 2'000'000'000; // 2033/05/18 12:33:20 in Japan
};
}

TEST_F(Offers, TellWhatIsLeft) {
    // An end of 0 stands for no end and gives no text, as does one 366 days away. An offer is
    // already over in the very second it ends.
    const std::pair<int64_t, const char*> cases[] = {
        {0, ""},
        {now - 5, "SYSTEM_MSG_EXPIRE_ENDED"},
        {now, "SYSTEM_MSG_EXPIRE_ENDED"},
        {now + 50, "SYSTEM_MSG_EXPIRE_LITTLE"},
        {now + 3 * 3600, "SYSTEM_MSG_EXPIRE_FORMAT"},
        {now + 366 * 86400, ""},
    };
    for (auto& [expireAt, text] : cases) EXPECT_EQ(ExpireChecker::getRemDuraStr(expireAt), text) << expireAt - now;
    EXPECT_FALSE(ExpireChecker::isExpire(std::nullopt));
    EXPECT_FALSE(ExpireChecker::isExpire(0));
    EXPECT_FALSE(ExpireChecker::isExpire(now + 5));
    EXPECT_TRUE(ExpireChecker::isExpire(now - 1));
}

TEST_F(Offers, BeginOnTime) {
    EXPECT_TRUE(StartChecker::isStart(""));
    // Read as Japanese time, this is 20 seconds before now, while 12:40:00 is still ahead. An
    // empty start counts as begun.
    EXPECT_TRUE(StartChecker::isStart("2033/05/18 12:33:00"));
    EXPECT_FALSE(StartChecker::isStart("2033/05/18 12:40:00"));
}

TEST_F(Offers, KeepTheirLabelUpToDate) {
    engine::World world;
    auto* root = engine::Object::createRect("offer");
    auto* label = engine::Object::createRect("label", root->transform())->add<engine::Text>();
    ExpireLabelUpdater updater;
    updater.setup(root, label, now + 50);
    EXPECT_EQ(label->text(), "SYSTEM_MSG_EXPIRE_LITTLE");
    Timer::ServerClock::update(now + 60);
    // The offer ended 10 seconds ago, but the label changes only when enough time has added up:
    // not after 9 seconds, but after 9 + 2 = 11.
    updater.update(9);
    EXPECT_EQ(label->text(), "SYSTEM_MSG_EXPIRE_LITTLE");
    updater.update(2);
    EXPECT_EQ(label->text(), "SYSTEM_MSG_EXPIRE_ENDED");
    // Without an end there is nothing to tell, so the whole root is hidden.
    updater.setup(root, label, 0);
    EXPECT_FALSE(root->isActive());
}

TEST_F(PageWorld, ADialogTellsThatAnOfferIsOver) {
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    const auto body = SceneResources::load<engine::Object>("SimpleDialog"); // or it comes whenever it has been read
    int closed = 0;
    ExpireChecker::openEndedDiag([&] { ++closed; }, canvas->rect());
    world.frames(60);
    const auto texts = engine::Object::findAll<engine::Text>();
    EXPECT_TRUE(std::any_of(texts.begin(), texts.end(),
                            [](auto* text) { return text->text() == "SYSTEM_MSG_EXPIRE_ENDED_DIAG"; }));
    engine::Input::feedKey(engine::Key::Escape, true);
    world.frame();
    engine::Input::feedKey(engine::Key::Escape, false);
    world.frames(90);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Sub::UI::SimpleWindow::SimpleWindow::WindowCount(), 0);
}
